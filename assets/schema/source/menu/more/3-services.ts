import { text } from '../../source';

export default {
  key: 'services',
  caption: text('menu.services', 'Услуги и подключение', 'Services and connection'),
  collapsed: false,
  items: [
    {
      name: 'tariff',
      control: 'action',
      caption: text('menu.tariff', 'Тариф', 'Plan'),
      icon: 'qci-favorite',
      when: ['premium'],
    },
    {
      name: 'gsm-promo',
      control: 'action',
      caption: text('menu.simCards', 'SIM-карты для контроллеров', 'SIM cards for controllers'),
      icon: 'qci-gsm-signal-4',
      when: ['!demo'],
    },
    {
      name: 'api-integration',
      control: 'action',
      caption: text('menu.api', 'Интеграция по API', 'API integration'),
      icon: 'qci-profile-integrations',
      when: ['!demo'],
    },
    {
      name: 'wifi-setup',
      control: 'action',
      caption: text('menu.wifiSetup', 'Подключить контроллер к Wi-Fi', 'Connect a controller to Wi-Fi'),
      icon: 'qci-wifi-signal-4',
    },
  ],
};
