import { text } from '../source';
import profile from './profile';

const label = (key: string, ru: string, en: string) => text(`menu.${key}`, ru, en);

/** The tabs of the home screen, in display order. The sections of "more" are the files in the folder "more". */
export default [
  {
    key: 'main',
    screen: 'widgets-board',
    icon: 'qci-widgets',
    label: label('main', 'Главная', 'Home'),
  },
  {
    key: 'devices',
    screen: 'devices',
    icon: 'qci-equipment',
    label: label('devices', 'Устройства', 'Devices'),
  },
  {
    key: 'programms',
    screen: 'programs',
    icon: 'qci-programs',
    label: label('programs', 'Программы', 'Programs'),
  },
  {
    key: 'projects',
    screen: 'projects',
    icon: 'qci-projects',
    label: label('projects', 'Проекты', 'Projects'),
    when: ['!hide-projects'],
  },
  {
    key: 'cameras',
    screen: 'cameras',
    icon: 'qci-photo-camera',
    label: label('cameras', 'Камеры', 'Cameras'),
    when: ['!hide-cameras'],
  },
  {
    key: 'monitoring',
    screen: 'monitoring',
    icon: 'qci-monitoring',
    label: label('monitoring', 'Мониторинг', 'Monitoring'),
    when: ['!hide-monitoring'],
  },
  {
    key: 'analytics',
    screen: 'analytics',
    icon: 'qci-analytics',
    label: label('analytics', 'Аналитика', 'Analytics'),
    when: ['!hide-analytics'],
  },
  {
    key: 'graphs',
    screen: 'graphs',
    icon: 'qelvo-icon-monitor-waveform',
    label: label('graphs', 'Графики', 'Charts'),
    when: ['!hide-graphs'],
  },
  {
    key: 'journals',
    screen: 'journals',
    icon: 'qci-journals',
    label: label('journals', 'История', 'History'),
    when: ['!hide-journals'],
  },
  {
    key: 'attention',
    screen: 'attention',
    icon: 'qci-attention',
    label: label('attention', 'Внимание', 'Attention'),
    when: ['has-attention'],
  },
  {
    key: 'more',
    screen: 'settings',
    icon: 'qci-settings',
    label: label('more', 'Ещё', 'More'),
    title: label('moreTitle', 'Настройки', 'Settings'),
    header: profile,
  },
  {
    key: 'admin',
    screen: 'admin',
    icon: 'qci-installer',
    label: label('admin', 'Админ', 'Admin'),
    when: ['admin'],
  },
];
