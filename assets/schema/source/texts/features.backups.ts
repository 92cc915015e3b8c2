import { texts } from '../source';

export default [
  texts('app.', {
    backupsEmpty: ['Копий пока нет', 'No backups yet'],
    backupsError: ['Не удалось загрузить копии', 'Could not load the backups'],
    backupCreate: ['Создать копию', 'Create a backup'],
    backupCreated: ['Копия создана', 'The backup was created'],
    backupCreateFailed: ['Не удалось создать копию', 'Could not create the backup'],
    backupProgressCreate: ['Создание копии', 'Creating a backup'],
    backupStageCommand: ['Команда отправлена', 'The command was sent'],
    backupStageCreated: ['Контроллер собрал настройки', 'The controller has gathered its settings'],
    backupStageUpload: ['Копия передаётся в облако', 'The backup is going to the cloud'],
    backupStageUploadBytes: [
      'Копия передаётся в облако: {ready} из {size} МБ',
      'The backup is going to the cloud: {ready} of {size} MB',
    ],
    backupRestore: ['Восстановить', 'Restore'],
    backupRestoreTitle: ['Восстановить настройки?', 'Restore the settings?'],
    backupRestoreDescription: [
      'Нынешние настройки сменятся теми, что были {date}.',
      'The present settings will be replaced by those of {date}.',
    ],
    backupRestoreFile: ['Восстановить из файла', 'Restore from a file'],
    backupRestoreFileTitle: ['Восстановить из файла?', 'Restore from the file?'],
    backupRestoreFileDescription: [
      'Нынешние настройки сменятся теми, что в файле {name}.',
      'The present settings will be replaced by those in the file {name}.',
    ],
    backupFileEmpty: ['Файл пуст', 'The file is empty'],
    backupProgressRestore: ['Восстановление', 'Restoring'],
    restoreStageCommand: ['Команда отправлена', 'The command was sent'],
    restoreStageFileUpload: ['Файл передаётся в облако', 'The file is going to the cloud'],
    restoreStageProgress: ['Контроллер получает настройки', 'The controller is receiving its settings'],
    restoreStageProgressBytes: [
      'Контроллер получает настройки: {ready} из {size} МБ',
      'The controller is receiving its settings: {ready} of {size} MB',
    ],
    backupRestored: ['Настройки восстановлены', 'The settings were restored'],
    backupRestoreFailed: ['Не удалось восстановить настройки', 'Could not restore the settings'],
    backupDeleteTitle: ['Удалить копию?', 'Delete the backup?'],
    backupDeleteDescription: ['Копия от {date} будет удалена.', 'The backup of {date} will be deleted.'],
    backupDeleted: ['Копия удалена', 'The backup was deleted'],
  }),
  texts('', {
    'Создать резервную копию': ['Создать резервную копию', 'Create a backup'],
    Создать: ['Создать', 'Create'],
    'Создаёт резервную копию текущего состояния устройства.': [
      'Создаёт резервную копию текущего состояния устройства.',
      'Saves the present settings of the device.',
    ],
  }),
];
