import { texts } from '../source';

export default [
  texts('controllers.projects.', {
    createProject: ['Новый проект', 'New project'],
    createFail: ['Не удалось создать проект', 'Could not create the project'],
    projectSettings: ['Настройки проекта', 'Project settings'],
    saveFail: ['Не удалось сохранить проект', 'Could not save the project'],
    cloneProject: ['Сделать копию', 'Duplicate'],
    cloneFail: ['Не удалось скопировать проект', 'Could not duplicate the project'],
    deleteProjectTitle: ['Удалить проекты?', 'Delete the projects?'],
    deleteProjectsConfirm: ['Объекты на них останутся. Будут удалены:', 'The objects on them stay. To be deleted:'],
    deleteFail: ['Не удалось удалить проект', 'Could not delete the project'],
  }),
  texts('controllers.project.', {
    addElement: ['Добавить на проект', 'Add to the project'],
    addDevices: ['Устройства', 'Devices'],
    addPrograms: ['Программы', 'Programs'],
    addNestedProject: ['Другой проект', 'Another project'],
    selectNested: ['Какой проект', 'Which project'],
    addElementFail: ['Не удалось добавить', 'Could not add it'],
    moveElementFail: ['Не удалось передвинуть', 'Could not move it'],
    deleteElement: ['Убрать с проекта?', 'Remove it from the project?'],
    deleteElementFail: ['Не удалось убрать', 'Could not remove it'],
  }),
];
