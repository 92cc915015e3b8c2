import { text } from '../../source';

export default {
  key: 'account',
  caption: text('menu.account', 'Доступ и оповещения', 'Access and notifications'),
  collapsed: false,
  items: [
    {
      name: 'notifications',
      control: 'action',
      caption: text('menu.notifications', 'Оповещения', 'Notifications'),
      description: text(
        'menu.notificationsHint',
        'Что приходило. О чём сообщать, выбирают в программах оповещений',
        'What you have received. Choose what to be notified of in notification programs',
      ),
      icon: 'qci-notifications',
    },
    {
      name: 'trusted-users',
      control: 'action',
      caption: text('menu.trustedUsers', 'Друзья и монтажники', 'Friends and installers'),
      icon: 'qci-friends',
      when: ['!demo'],
    },
    {
      name: 'security',
      control: 'action',
      caption: text('menu.security', 'Код доступа и биометрия', 'Access code and biometrics'),
      icon: 'qci-lock',
    },
  ],
};
