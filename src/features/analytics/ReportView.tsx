import { observer } from 'mobx-react-lite';
import { catalogText } from '../../core/texts/catalogTexts';
import { PercentRing } from '../../ui/plots/PercentRing';
import { Section } from '../../ui/rows/Section';
import styles from './analytics.module.css';
import { anyType, dateText, type ObjectReport, percentText, type Report, reportTitle, spentText } from './report';
import { zoneTypeOf } from './template';

const text = (key: string) => catalogText(`controllers.analyticsTemplate.${key}`);

/** A report of how long objects were in their zones. */
export const ReportView = observer(function ReportView({ report }: { report: Report }) {
  return (
    <div className={styles.cards}>
      <header className={styles.head}>
        <h2>{report.name}</h2>
        <p>{reportTitle(report)}</p>
        <p>{`${text('reportCreationDateTime')}: ${dateText(report.created, true)}`}</p>
        {!report.objects.length && <p>{text('noObjects')}</p>}
      </header>
      {report.objects.map((object) => (
        <Section key={object.id} look="card">
          <ObjectTimes object={object} />
        </Section>
      ))}
    </div>
  );
});

function ObjectTimes({ object: { name, system, shares } }: { object: ObjectReport }) {
  return (
    <div className={styles.times}>
      <h3>{name}</h3>
      {system && <p>{system}</p>}
      {!shares.size && <p>{text('noZones')}</p>}
      {Array.from(shares, ([type, zoneShares]) => (
        <section key={type}>
          {type !== anyType && <h4>{catalogText(zoneTypeOf(type)?.name ?? String(type))}</h4>}
          <div className={styles.ring}>
            <PercentRing segments={zoneShares} />
          </div>
          <ul>
            {zoneShares.map(({ zone, label, colour, seconds, percent }, at) => (
              <li key={at} data-testid={`analytics.share.${zone}`}>
                <i style={{ background: `#${colour}` }} />
                <span>{label}</span>
                <b>{percentText(percent)}</b>
                <small>{spentText(seconds)}</small>
              </li>
            ))}
          </ul>
        </section>
      ))}
    </div>
  );
}
