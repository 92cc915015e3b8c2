import { expect, test } from 'vitest';
import { openHome } from '../../../tests/home';
import type { Migration } from '../../core/migration/migration';
import { step, texts } from '../../ui/navigation/testStage';
import { showMoveErrors } from './moveErrors';

test('an error names its controller even if nothing is left to move from there', async () => {
  const { navigator } = await openHome();
  const errors = async () => [{ ze2_object_name: 'Pump', system_id: 412 }];
  const migration = { kind: 'widgets', systems: [], errors } as unknown as Migration;
  await step(() => void showMoveErrors(navigator, migration));
  await expect.poll(() => texts('li')).toEqual(['PumpHouse']);
});
