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
        'Received so far. Notification programs decide what is reported',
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
