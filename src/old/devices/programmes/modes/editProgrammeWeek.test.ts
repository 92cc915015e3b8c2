import { expect, test, vi } from 'vitest';
import type { JsonMap } from '../../../../core/json/json';
import { parseObjectRecord } from '../../../../core/model/old/records/parse';
import type { ObjectHolder } from '../../../../core/objects/old/objectHolder';
import { setTexts } from '../../../../core/texts/translate';
import type { AppNavigator } from '../../../../ui/navigation/navigator';
import { editProgrammeWeek } from './editProgrammeWeek';

setTexts('ru', {});

const [mixing, water, room] = [32778, 32781, 32775];
const [latest, older] = [0x70, 0x50];
const presets = ['0 Economy #579ad4', '1 Standart #fab503', '2 Comfort #ff0000'];
const [onRequest, summer, disabled] = ['0 On request #9966cc', '3 Summer #04cb17', '4 Disabled #474a51'];

test.each<[number, number, JsonMap, string[]]>([
  [mixing, latest, { auto_mode_conf: { control_mode: 0 } }, [...presets, summer, disabled]],
  [mixing, latest, { auto_mode_conf: { control_mode: 1 } }, [onRequest, summer, disabled]],
  [mixing, older, {}, [...presets, summer]],
  [water, latest, { auto_mode_conf: { control_mode: 0 } }, [...presets, disabled]],
  [room, latest, {}, presets],
])('the week of programme %i at controller %i with %j offers these modes', async (cloud_type, model, config, cells) => {
  const record = parseObjectRecord({ id: 1, cloud_type, system_info_dev: model, config });
  const push = vi.fn<AppNavigator['push']>();
  await editProgrammeWeek({ push } as unknown as AppNavigator, { record } as ObjectHolder);
  const { brushes } = push.mock.calls[0]![1] as { brushes: { value: number; label: string; colour: string }[] };
  expect(brushes.map(({ value, label, colour }) => `${value} ${label} ${colour}`)).toEqual(cells);
});
