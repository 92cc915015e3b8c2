import { isBoilerLost } from '../../../controls/old/boilerLink';
import { degrees } from '../../../controls/old/degrees';
import { relayHeats } from '../../../controls/old/relay';
import { readJsonPath } from '../../../core/json/read';
import { circuitKind } from '../../../core/model/old/circuits';
import {
  circuitValues,
  emergencyText,
  heatingModeOf,
  programmeVariant,
  setpointExplanation,
} from '../../../core/model/old/heatingProgramme';
import { isRoomProgramme } from '../../../core/model/old/kinds';
import { outputCode } from '../../../core/model/old/outputCode';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { HeatingProgrammeRecord } from '../../../core/model/old/records/programmes';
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

/** What the heater of an older programme does. "lost": its boiler or the adapter between them is disconnected. */
function heaterState(
  programme: HeatingProgrammeRecord,
  heater: ObjectRecord | undefined,
): 'on' | 'off' | 'lost' | 'unknown' {
  if (heater instanceof BoilerAdapterRecord) {
    const channelState = readJsonPath(['state', 'channel_1'], heater.json, 'integer');
    if (channelState === undefined) return 'unknown';
    if (isBoilerLost(heater)) return 'lost';
    return channelState === 1 ? 'on' : 'off';
  }
  if (!heater || outputCode(heater) === undefined) return 'unknown';
  return relayHeats(programme, heater) ? 'on' : 'off';
}

function classicFacts(programme: HeatingProgrammeRecord, heater: ObjectRecord | undefined): StatusFacts {
  const { sensorValue, outdoorValue, targetValue = 0, stateName } = programme;
  const state = heaterState(programme, heater);
  const unknownTone = state === 'unknown' ? 'off' : undefined;
  const followsWeather = heater instanceof BoilerAdapterRecord && heater.weatherCurve === 1;
  const currentValue = followsWeather ? outdoorValue : sensorValue;
  return {
    facts: [
      {
        value: degrees(currentValue) ?? translate('No t°'),
        label: translate(followsWeather ? 'На улице' : 'Сейчас'),
        tone: unknownTone ?? (currentValue === undefined ? 'alarm' : 'current'),
      },
      state === 'lost'
        ? { icon: 'assets/icons/alarm.svg', label: stateName, tone: 'alarm' }
        : { icon: flameIcon, label: stateName, tone: state === 'on' ? 'on' : 'off' },
      { value: degrees(targetValue), label: translate('Цель'), tone: unknownTone },
    ],
    emergency:
      sensorValue === undefined && (state === 'on' || state === 'off')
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
      { value: degrees(current) ?? '--', label: currentLabel, tone: current === undefined ? 'off' : 'current' },
    ],
    emergency: emergency ? { title: translate('Ошибка(аварийный режим)'), text: emergency } : undefined,
  };
}
