import { text } from '../source';

const wifi = text('global.wifi', 'Wi-Fi', 'Wi-Fi');
const gsm = text('global.gsm', 'GSM', 'GSM');
const state = text('global.objectState', 'Состояние', 'State');
const signal = text('info.signal', 'Сигнал', 'Signal');
const dbm = text('units.dbm', 'дБм', 'dBm');

/** The additional cards on the information page of a controller. */
export default {
  '0x01001': {
    cards: [
      { id: 'power', remove: true },
      {
        id: 'links',
        title: text('system.connection', 'Связь', 'Connection'),
        rows: [
          {
            caption: [text('info.lastRequest', 'Последний сеанс', 'Last session')],
            path: 'dashboard.last_request',
            format: 'ago',
          },
          { caption: [text('info.uptime', 'Время работы', 'Uptime')], path: 'dashboard.uptime', format: 'duration' },
          { caption: [wifi, state], path: 'network.wifi.state', block: 'wifi', format: 'wifiState' },
          {
            caption: [wifi, signal],
            path: 'network.wifi.level.dbm',
            block: 'wifi',
            format: 'amount',
            unit: dbm,
            when: 'number',
          },
          { caption: [gsm, state], path: 'network.gsm.state', block: 'gsm', format: 'gsmState' },
          {
            caption: [text('app.operator', 'Оператор', 'Operator')],
            path: 'network.gsm.name',
            block: 'gsm',
            when: 'string',
          },
          {
            caption: [text('app.smsReply', 'Последнее сообщение', 'Last message')],
            path: 'network.gsm.last_message',
            block: 'gsm',
            when: 'string',
          },
        ],
      },
      {
        id: 'memory',
        title: text('info.devices', 'Состав', 'Contents'),
        rows: [
          {
            caption: [text('info.heating', 'Контуры отопления', 'Heating circuits')],
            path: 'dashboard.memory.heating',
            when: 'number',
          },
        ],
      },
    ],
  },
};
