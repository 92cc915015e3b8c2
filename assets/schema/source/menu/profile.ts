import { text } from '../source';

export default {
  key: 'profile',
  caption: text('menu.profile', 'Аккаунт', 'Account'),
  collapsed: false,
  banner: 'profile-card',
  items: [
    {
      name: 'change-email',
      control: 'action',
      caption: text('menu.changeEmail', 'Сменить почту', 'Change e-mail'),
      when: ['!demo'],
    },
    {
      name: 'change-password',
      control: 'action',
      caption: text('menu.changePassword', 'Сменить пароль', 'Change password'),
      when: ['!demo'],
    },
    {
      name: 'scan-qr',
      control: 'action',
      caption: text('menu.scanQr', 'Войти по QR-коду на другом устройстве', 'Sign in on another device by QR code'),
      when: ['!demo'],
    },
    {
      name: 'sessions',
      control: 'action',
      caption: text('menu.sessions', 'Активные сеансы', 'Active sessions'),
      when: ['!demo'],
    },
    {
      name: 'exit-account',
      control: 'action',
      caption: text('menu.exitAccount', 'Выйти из аккаунта', 'Sign out'),
      style: 'danger',
      chevron: false,
    },
  ],
};
