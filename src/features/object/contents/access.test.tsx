import { expect, test } from 'vitest';
import { openHome } from '../../../../tests/home';
import { CloudObject } from '../../../core/objects/cloudObject';
import { step, texts } from '../../../ui/navigation/testStage';
import Access from './access';

test.each([
  [1, ['access.grant', 'access.friends']],
  [2, ['access.refuse']],
])('with the sharing %i an object offers %j', async (sharing, offered) => {
  const { navigator } = await openHome();
  const object = new CloudObject({ id: 33, type: 0x100c001, access: { sharing, permission: 1 } });
  await step(() => void navigator.push(Access, { object, tab: { id: 'access', title: 'Access' } }));
  const seen = () =>
    ['access.grant', 'access.friends', 'access.refuse'].filter((id) => texts(`[data-testid="${id}"]`).length);
  await expect.poll(seen).toEqual(offered);
});
