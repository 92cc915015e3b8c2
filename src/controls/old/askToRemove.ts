import { refusalText } from '../../core/api/showRefusal';
import { isKind } from '../../core/model/old/kinds';
import { DeviceRecord } from '../../core/model/old/records/devices';
import { SystemRecord } from '../../core/model/old/records/systems';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { confirmInAlert, confirmInSheet } from '../../ui/dialogs/confirmInDialog';
import type { Services } from '../../ui/services';

const inputPort = 3;

/** Whether an object can be removed: a controller's built-in devices can't. */
export function mayRemove({ record }: ObjectHolder): boolean {
  return (
    isKind(record, 'system') || isKind(record, 'programme') || (record instanceof DeviceRecord && record.isAttached)
  );
}

/** Removes an object after a confirmation; resolves to whether it did. */
export function askToRemove({ app, hub, navigator }: Services, holder: ObjectHolder): Promise<boolean> {
  const { name, record } = holder;
  const { systems } = hub.objects.forHolders;
  const isOfOnlyController = systems?.length === 1 && systems[0]!.systemId === record.systemId;
  // Other controllers, also those of friends, can have objects of the same name, and a controller a namesake.
  const place = !isOfOnlyController && (record instanceof SystemRecord ? record.ident : record.systemName);
  const ask = isKind(record, 'device') ? confirmInAlert : confirmInSheet;
  return ask(navigator, {
    title: questionFor(holder),
    message: [name, place].filter(Boolean).join(' · '),
    confirmText: translate('Remove'),
    isDestructive: true,
    id: 'record.remove',
    run: async () => {
      if (record instanceof DeviceRecord && record.port === inputPort) {
        // The input itself stays; this only clears its sensor type.
        const { channelIndex, systemId } = record;
        const devices = [{ channel_index: channelIndex ?? null, type: 0 }];
        const params = { id_system: systemId ?? null, devices };
        await app.oldCabinet.legacyRequest('task/send_for_3x_system_sensor_types', { params, quiet: true });
        // Otherwise the next change of another input would bring the sensor back.
        const sent = hub.sentInputs.get(systemId!);
        if (sent) sent.types = sent.types.map((type, at) => (at + 1 === channelIndex ? 0 : type));
      }
      await hub.removal.deleteObject(record);
    },
    errorText: refusalText,
  });
}

function questionFor({ record }: ObjectHolder): string {
  if (isKind(record, 'system')) return translate('Remove system?');
  if (isKind(record, 'circuit')) return translate('Remove circuit?');
  return translate(isKind(record, 'programme') ? 'Remove programm?' : 'Remove device?');
}
