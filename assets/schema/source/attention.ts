import { text } from './source';

export default {
  hiddenPath: 'attention.hidden',
  hiddenRowPath: 'attention.hiddenRows',
  settings: {
    title: text('attention.title', 'Список «Внимание»', 'Attention list'),
    caption: text('attention.caption', 'Показывать при неполадках', 'Show when there is a problem'),
    description: text(
      'attention.description',
      'Объект появляется в списке, когда потеряна связь, сработала тревога или села батарея',
      'The object is listed when it is offline, in alarm or low on battery',
    ),
    excludeConfigFlags: ['noAttention'],
  },
};
