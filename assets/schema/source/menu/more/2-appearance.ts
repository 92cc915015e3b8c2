import { text } from '../../source';

const look = text('menu.look', 'Вид', 'Look');
const region = text('menu.region', 'Язык и время', 'Language and time');
const tiles = text('menu.tiles', 'Виджеты и программы', 'Widgets and programs');
const scheme = text('menu.scheme', 'Схема отопления', 'Heating scheme');
const tabs = text('menu.hiddenTabs', 'Скрыть вкладки', 'Hide tabs');

const hours = Array.from({ length: 27 }, (_, index) => index - 12);

const hideTab = (tab: string, ru: string, en: string) => ({
  name: `hide-${tab}`,
  control: 'input-toggle',
  group: tabs,
  local: `hide-${tab}`,
  caption: text(`menu.${tab}`, ru, en),
});

export default {
  key: 'appearance',
  caption: text('menu.appearance', 'Внешний вид', 'Appearance'),
  description: text('menu.appearanceHint', 'Тема, язык, виджеты и вкладки', 'Theme, language, widgets and tabs'),
  icon: 'qci-interface-color',
  items: [
    {
      name: 'theme-scheme',
      control: 'scheme',
      group: look,
      local: 'theme-scheme',
      caption: text('menu.theme', 'Тема', 'Theme'),
      options: [
        { key: 0, label: text('menu.themeLight', 'Светлая', 'Light') },
        { key: 1, label: text('menu.themeDark', 'Тёмная', 'Dark') },
        { key: 2, label: text('menu.asDevice', 'Как на устройстве', 'Same as device') },
      ],
    },
    {
      name: 'accent',
      control: 'accent',
      group: look,
      local: 'accent',
      caption: text('menu.accent', 'Цвет акцента', 'Accent colour'),
    },
    {
      name: 'language',
      control: 'select',
      group: region,
      local: 'language',
      caption: text('menu.language', 'Язык', 'Language'),
      options: [
        { key: 'system', label: text('menu.asDevice', 'Как на устройстве', 'Same as device') },
        { key: 'ru', label: 'Русский' },
        { key: 'en', label: 'English' },
      ],
    },
    {
      name: 'timezone',
      control: 'select',
      group: region,
      local: 'timezone',
      path: 'appearance.timezone',
      caption: text('menu.timezone', 'Часовой пояс', 'Time zone'),
      options: hours.map((hour) => ({ key: hour, label: `UTC${hour < 0 ? '−' : '+'}${Math.abs(hour)}` })),
    },
    {
      name: 'fixed-tile-scale',
      control: 'input-toggle',
      group: tiles,
      local: 'fixed-tile-scale',
      caption: text('menu.fixedTileScale', 'Не менять размер виджетов', 'Keep the size of widgets'),
      description: text(
        'menu.fixedTileScaleHint',
        'Виджеты не растут вместе с размером текста телефона',
        "Widgets do not grow with the phone's text size",
      ),
    },
    {
      name: 'setpoint-step',
      control: 'select',
      group: tiles,
      path: 'appearance.frontend.dashboard.setpointStep',
      default: '0.1',
      caption: text('menu.setpointStep', 'Шаг изменения температуры', 'Temperature step'),
      options: [
        { key: '0.1', label: text('menu.stepTenth', '0,1 °C', '0.1 °C') },
        { key: '0.5', label: text('menu.stepHalf', '0,5 °C', '0.5 °C') },
        { key: '1', label: '1 °C' },
      ],
    },
    {
      name: 'program-pictures',
      control: 'select',
      group: tiles,
      path: 'appearance.frontend.appearance.programPictures',
      default: 'color',
      caption: text('menu.programPictures', 'Рисунки программ', 'Program pictures'),
      options: [
        { key: 'color', label: text('menu.picturesColor', 'Цветные', 'Coloured') },
        { key: 'outline', label: text('menu.picturesOutline', 'Контурные', 'Outlined') },
      ],
    },
    {
      name: 'scheme-view',
      control: 'select',
      group: scheme,
      path: 'appearance.frontend.appearance.schemeView',
      default: 'canvas',
      caption: text('menu.schemeView', 'Вид схемы', 'Scheme style'),
      options: [
        { key: 'canvas', label: text('app.schemeViewCanvas', 'Холст', 'Canvas') },
        { key: 'flow', label: text('app.schemeViewFlow', 'Поток тепла', 'Heat flow') },
        { key: 'tiles', label: text('app.schemeViewTiles', 'Плитки стола', 'Dashboard tiles') },
        { key: 'icons', label: text('app.schemeViewIcons', 'Значки', 'Icons') },
      ],
    },
    {
      name: 'scheme-direction',
      control: 'select',
      group: scheme,
      path: 'appearance.frontend.appearance.schemeDirection',
      default: 'top',
      caption: text('menu.schemeDirection', 'Направление', 'Direction'),
      options: [
        { key: 'top', label: text('app.schemeDirectionTop', 'Котлы вверху', 'Boilers at the top') },
        { key: 'bottom', label: text('app.schemeDirectionBottom', 'Котлы внизу', 'Boilers at the bottom') },
      ],
    },
    hideTab('projects', 'Проекты', 'Projects'),
    hideTab('cameras', 'Камеры', 'Cameras'),
    hideTab('monitoring', 'Мониторинг', 'Monitoring'),
    hideTab('analytics', 'Аналитика', 'Analytics'),
    hideTab('graphs', 'Графики', 'Charts'),
    hideTab('journals', 'История', 'History'),
  ],
};
