import { text } from '../../source';

export default {
  key: 'developer',
  caption: text('menu.developer', 'Для разработчиков', 'For developers'),
  collapsed: false,
  when: ['hidden-menu'],
  items: [
    {
      name: 'debug',
      control: 'input-toggle',
      local: 'debug',
      caption: text('menu.debug', 'Режим отладки', 'Debug mode'),
    },
    { name: 'log', control: 'action', caption: text('menu.log', 'Журнал', 'Log') },
    {
      name: 'widget-catalog',
      control: 'action',
      caption: text('menu.widgetCatalog', 'Каталог виджетов', 'Widget gallery'),
    },
    {
      name: 'control-catalog',
      control: 'action',
      caption: text('menu.controlCatalog', 'Каталог элементов управления', 'Controls gallery'),
    },
    { name: 'display-size', control: 'info', caption: text('menu.displaySize', 'Размер экрана', 'Screen size') },
    {
      name: 'wifi-setup-hidden',
      control: 'action',
      caption: text('menu.wifiSetup', 'Подключить контроллер к Wi-Fi', 'Connect a controller to Wi-Fi'),
    },
    { name: 'vovidud', control: 'action', caption: text('menu.cameraTest', 'Проверка камеры', 'Camera test') },
  ],
};
