import { block8, wired } from '../shared/connections';
import { section } from '../shared/sections';
import { stateSensor } from '../shared/sensors';
import { family, text } from '../source';
import { stateCodes } from '../states';

const { contactClosed, contactOpen } = stateCodes;

const stateColour = (status: number, caption: ReturnType<typeof text>) => ({
  id: `color-${status}`,
  kind: 'color',
  path: `customization.color.${status}`,
  caption,
});

const stateName = (status: number, caption: ReturnType<typeof text>) => ({
  id: `name-${status}`,
  kind: 'text',
  path: `customization.name.${status}`,
  caption,
});

export default family(
  stateSensor(
    {
      code: 0x100a,
      class: 'contact',
      name: {
        singular: text('contact.name', 'Универсальный датчик', 'Universal contact sensor'),
        plural: text('contact.plural', 'Универсальные датчики', 'Universal contact sensors'),
      },
      icon: 'universal-contact-sensor',
      config: {
        settings: [
          section(
            'states',
            text('contact.states', 'Названия и цвета', 'Names and colours'),
            [
              stateName(contactClosed, text('contact.closedName', 'Название замкнутого контакта', 'Name when closed')),
              stateColour(
                contactClosed,
                text('settings.list.contactClosedStatusColor', 'Цвет замкнутого контакта', 'Colour when closed'),
              ),
            ],
            [
              stateName(contactOpen, text('contact.openName', 'Название разомкнутого контакта', 'Name when open')),
              stateColour(
                contactOpen,
                text('settings.list.contactOpenStatusColor', 'Цвет разомкнутого контакта', 'Colour when open'),
              ),
            ],
          ),
        ],
      },
      types: [
        { model: '001', variant: wired, lines: '003-008 00C' },
        { model: '002', variant: block8, lines: '009-00B 00D' },
      ],
    },
    [],
  ),
);
