import { isHeldByProgramme } from '../../../core/model/controller';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { translate } from '../../../core/texts/translate';

/** Refuses what a programme sets meanwhile, where the controller's firmware is newer than the date. */
export const lockOf = (device: ObjectRecord, since: Date) =>
  isHeldByProgramme(device, since)
    ? { isEnabled: false, whyNot: translate('Some settings used in programm') }
    : undefined;
