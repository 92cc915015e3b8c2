import { texts } from '../source';

export default [
  texts('app.', {
    chartAverage: ['Среднее', 'Average'],
    stateShare: ['{duration}, {percent} времени', '{duration}, {percent} of the time'],
    stateLongest: ['Дольше всего {longest}, в среднем {average}', 'Longest {longest}, on average {average}'],
    stateTimesMin: ['не меньше {times}', 'at least {times}'],
    timelineLast: ['Последний раз {when}', 'Last on {when}'],
    timelineOnlyNotable: ['Только тревоги и потери связи', 'Only alarms and lost connections'],
    timelineQuiet: ['За это время ничего не случилось', 'Nothing happened during this time'],
    compareTab: ['Графики', 'Charts'],
    compareAdd: ['Добавить объект', 'Add an object'],
    compareObjects: ['Сравнить до {max} объектов', 'Compare up to {max} objects'],
    compareMetric: ['Что показать', 'What to show'],
    compareMetrics: ['Графиков: {count}', 'Charts: {count}'],
    compareHint: ['Выберите, что показать у объектов', 'Choose what to show for the objects'],
    compareHintEmpty: ['Добавьте объекты, чтобы сравнить их', 'Add objects to compare them'],
    compareBoard: ['Сравнение {n}', 'Comparison {n}'],
    compareBoardAdd: ['Новое сравнение', 'New comparison'],
    compareBoardRemove: ['Удалить', 'Delete'],
    compareBoardRemoveTitle: ['Удалить «{name}»?', 'Delete “{name}”?'],
    compareBoardRemoveDescription: ['Объекты и их история останутся.', 'The objects and their history stay.'],
  }),
];
