import { isLockedByProgramme } from '../../../core/model/old/controller';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';

/** Locks a setting while a programme controls the device, if the controller's firmware is newer than `since`. */
export const programmeLock = (device: ObjectRecord, since: Date) =>
  isLockedByProgramme(device, since)
    ? { isEnabled: false, whyNot: translate('Some settings used in programm') }
    : undefined;
