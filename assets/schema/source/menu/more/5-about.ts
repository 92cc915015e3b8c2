import { text } from '../../source';

export default {
  key: 'about',
  caption: text('menu.about', 'О приложении', 'About the app'),
  collapsed: false,
  items: [
    {
      name: 'app-version',
      control: 'info',
      caption: text('menu.appVersion', 'Версия приложения', 'App version'),
    },
    {
      name: 'schema-version',
      control: 'action',
      caption: text('menu.schemaVersion', 'Схема объектов', 'Object schema'),
    },
    {
      name: 'diagnostics',
      control: 'action',
      caption: text('menu.diagnostics', 'Диагностика', 'Diagnostics'),
    },
    {
      name: 'remove-account',
      control: 'action',
      caption: text('menu.removeAccount', 'Удалить аккаунт', 'Remove account'),
      style: 'danger',
      when: ['!demo', '!admin'],
    },
  ],
};
