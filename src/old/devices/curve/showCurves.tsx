import { observer } from 'mobx-react-lite';
import { ownCurve } from '../../../controls/curve/curve';
import styles from '../../../controls/curve/curve.module.css';
import { heatingModeText, isCoolantCurve, isPresetMode, presetSection } from '../../../core/model/old/heatingProgramme';
import { offeredModes } from '../../../core/model/old/offeredModes';
import { settingOf } from '../../../core/model/old/programmeSettings';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { TitleBar } from '../../../ui/frames/TitleBar';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { curveColours } from './chooseCurve';
import { CurvesChart } from './CurvesChart';

const modes = ['Economy', 'Standart', 'Comfort'] as const;

const CurvesPage = observer(function CurvesPage({ holder }: { holder: ObjectHolder }) {
  const { record } = holder;
  const title = translate('Кривые ПЗА');
  const modeCurves = modes.map((mode) => ({
    mode,
    curve: String(settingOf(record, `${presetSection(mode)}.otc_line`)),
    isFollowed: isCoolantCurve(record, mode),
  }));
  const colourOf = (name: string) => {
    const use = modeCurves.find(({ curve, isFollowed }) => curve === name && (isFollowed || name === ownCurve));
    return use && curveColours[use.mode];
  };
  // A programme that only heats on request has no mode that could follow a curve.
  const hasPresets = offeredModes(record).some(isPresetMode);
  const followedCurves = modeCurves.filter(({ isFollowed }) => isFollowed);
  return (
    <PageFrame
      bar={
        <div className={styles.head}>
          <TitleBar title={title} />
          <CurvesChart label={title} programme={record} colourOf={colourOf} />
        </div>
      }
    >
      {followedCurves.length ? (
        <ul className={styles.legend}>
          {followedCurves.map(({ mode }) => (
            <li key={mode} style={{ '--colour': curveColours[mode] }}>
              {heatingModeText(mode)}
            </li>
          ))}
        </ul>
      ) : (
        <p className={styles.hint}>
          {translate('curves.unused')}{' '}
          {hasPresets &&
            translate('curves.toUse', translate('Setpoint type'), translate('Cicuit'), translate('Coolant'))}
        </p>
      )}
    </PageFrame>
  );
});

/** Shows all heating curves, and which of them the modes of a programme follow. */
export async function showCurves(navigator: AppNavigator, holder: ObjectHolder): Promise<void> {
  await navigator.push(CurvesPage, { holder }, { title: translate('Кривые ПЗА') });
}
