import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../controls/showRecord';
import { Section } from '../../ui/rows/Section';
import styles from '../buderus/buderus.module.css';
import { stateCards } from '../buderus/cards';
import { ObjectHead } from '../parts/ObjectHead';

/** A part of a Buderus installation. Its own controller sets it; here it only shows how it is. */
export default observer(function BuderusAdapter({ holder }: HolderProps) {
  return (
    <>
      <ObjectHead holder={holder} />
      {stateCards(holder.record).map(({ title, values }) => (
        <Section key={title} title={title} look="card">
          {values.length > 0 && (
            <dl className={styles.values}>
              {values.map(({ label, value, isList }, at) => (
                <div key={at} data-list={isList || undefined}>
                  <dt>{label}</dt>
                  <dd>{value}</dd>
                </div>
              ))}
            </dl>
          )}
        </Section>
      ))}
    </>
  );
});
