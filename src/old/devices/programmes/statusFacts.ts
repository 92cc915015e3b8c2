import { isBoilerLost } from '../../../controls/old/boilerLink';
import { degrees } from '../../../controls/old/degrees';
import { relayHeats } from '../../../controls/old/relay';
import { readJsonPath } from '../../../core/json/read';
import { circuitKind } from '../../../core/model/circuits';
import {
  circuitValues,
  emergencyText,
  heatingModeOf,
  programmeVariant,
  setpointExplanation,
} from '../../../core/model/heatingProgramme';
import { isRoomProgramme } from '../../../core/model/kinds';
import { outputCode } from '../../../core/model/outputCode';
import { BoilerAdapterRecord } from '../../../core/model/records/devices';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import { HeatingProgrammeRecord } from '../../../core/model/records/programmes';
import { translate } from '../../../core/texts/translate';
import type { Help } from '../../../ui/basics/explain';
import type { Fact } from '../parts/Facts';

interface StatusFacts {
  facts: readonly Fact[];
  /** Why the programme is in emergency mode. */
  emergency?: Help;
}

const flameIcon = 'assets/icons/flame.svg';

/** The facts in the head of a heating programme's page. */
export function statusFacts(programme: ObjectRecord, heater: ObjectRecord | undefined): StatusFacts {
  const isClassic = programme instanceof HeatingProgrammeRecord && programmeVariant(programme) === 'classic';
  return isClassic ? classicFacts(programme, heater) : circuitFacts(programme);
}

function classicFacts(programme: HeatingProgrammeRecord, heater: ObjectRecord | undefined): StatusFacts {
  const { sensorValue, outdoorValue, targetValue = 0, stateName } = programme;
  const adapter = heater instanceof BoilerAdapterRecord ? heater : undefined;
  const state = adapter ? readJsonPath(['state', 'channel_1'], adapter.json, 'integer') : heater && outputCode(heater);
  const isControlled = adapter ? !isBoilerLost(adapter) : !!heater;
  const heats = adapter ? state === 1 : !!heater && relayHeats(programme, heater);
  const isKnown = state !== undefined;

  const followsWeather = adapter?.weatherCurve === 1;
  const currentValue = followsWeather ? outdoorValue : sensorValue;
  const unknownTone = isKnown ? undefined : ('off' as const);
  const heatingFact: Fact =
    isKnown && !isControlled
      ? { icon: 'assets/icons/alarm.svg', label: stateName, tone: 'alarm' }
      : { icon: flameIcon, label: stateName, tone: isKnown && heats ? 'on' : 'off' };
  return {
    facts: [
      {
        value: degrees(currentValue) ?? translate('No t°'),
        label: translate(followsWeather ? 'На улице' : 'Сейчас'),
        tone: unknownTone ?? (currentValue === undefined ? 'alarm' : undefined),
      },
      heatingFact,
      { value: degrees(targetValue), label: translate('Цель'), tone: unknownTone },
    ],
    emergency:
      isKnown && isControlled && sensorValue === undefined
        ? { title: translate('Аварийный режим. Причины?'), text: translate('emergency.causes') }
        : undefined,
  };
}

function circuitFacts(programme: ObjectRecord): StatusFacts {
  const values = circuitValues(programme);
  const { target, current } = values;
  const isRoom = isRoomProgramme(programme);
  const hasBoilerFlame = isRoom || circuitKind(programme) === 'boiler';
  const heats = readJsonPath(['state', 'status', 'heating'], programme.json, 'boolean') ?? false;
  const targetLabel = (!isRoom && values.targetLabel) || translate('Цель');
  const currentLabel = (!isRoom && values.currentLabel) || translate('Сейчас');
  const explanation = setpointExplanation(programme);
  const emergency = emergencyText(programme);
  const isIdle = programmeVariant(programme) === 'circuit' && heatingModeOf(programme) === 'Summer';
  return {
    facts: [
      {
        icon: hasBoilerFlame ? flameIcon : 'assets/icons/prog/icon_prog_flame.svg',
        label: translate(heats ? 'идет нагрев' : 'пауза нагрева'),
        tone: heats ? 'on' : 'off',
      },
      {
        value: degrees(target) ?? '--',
        label: targetLabel,
        tone: target === undefined || isIdle ? 'off' : undefined,
        help: explanation ? { title: targetLabel, text: explanation } : undefined,
      },
      { value: degrees(current) ?? '--', label: currentLabel, tone: current === undefined ? 'off' : undefined },
    ],
    emergency: emergency ? { title: translate('Ошибка(аварийный режим)'), text: emergency } : undefined,
  };
}
