import { text } from '../../source';

export default {
  key: 'support',
  caption: text('menu.support', 'Поддержка', 'Support'),
  description: text('menu.supportHint', 'Чаты, контакты и инструкция', 'Chats, contacts and manual'),
  icon: 'qci-help',
  items: [
    {
      name: 'support-telegram',
      control: 'action',
      caption: text('menu.supportTelegram', 'Написать в Telegram', 'Write on Telegram'),
    },
    {
      name: 'support-whatsapp',
      control: 'action',
      caption: text('menu.supportWhatsapp', 'Написать в WhatsApp', 'Write on WhatsApp'),
    },
    {
      name: 'contacts',
      control: 'action',
      caption: text('menu.contacts', 'Контакты', 'Contacts'),
      action: 'external-url',
      target: 'https://{site}/contacts',
    },
    {
      name: 'user-manual',
      control: 'action',
      caption: text('menu.userManual', 'Руководство пользователя', 'User manual'),
    },
    {
      name: 'feedback',
      control: 'action',
      caption: text('menu.feedback', 'Оценить приложение', 'Rate the app'),
    },
    {
      name: 'send-log',
      control: 'action',
      caption: text('menu.sendLog', 'Отправить журнал ошибок', 'Send the error log'),
    },
  ],
};
