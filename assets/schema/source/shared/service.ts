import { text } from '../source';

export const updateFirmware = {
  id: 'update-firmware',
  caption: text('service.updateFirmware', 'Обновить прошивку', 'Update firmware'),
  description: text(
    'service.updateFirmwareHint',
    'Устройство перезапустится. Обновление занимает несколько минут.',
    'The device will restart. The update takes a few minutes.',
  ),
  buttonName: text('service.update', 'Обновить', 'Update'),
  command: { number: 46 },
};

export const deleteDevice = {
  id: 'delete-device',
  caption: text('service.deleteDevice', 'Удалить', 'Delete'),
  description: text(
    'service.deleteDeviceHint',
    'Объект исчезнет вместе со своими настройками и историей.',
    'The object will be deleted with its settings and history.',
  ),
  buttonName: text('service.deleteDevice', 'Удалить', 'Delete'),
  danger: true,
};

/** Deletes only devices that were added to a controller. Those built in or wired to its own inputs can't be removed. */
export const deleteAdded = { ...deleteDevice, visibleIf: [{ path: 'connection.port', in: [9, 10, 11] }] };

/** The service actions of most devices. */
export const deviceService = [updateFirmware, deleteAdded];
