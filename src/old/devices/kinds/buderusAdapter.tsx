import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { Section } from '../../../ui/rows/Section';
import { stateCards } from '../buderus/cards';
import { ObjectHead } from '../parts/ObjectHead';
import { Readings } from '../parts/Readings';

/** A part of a Buderus installation. Its own controller sets it; here it only shows how it is. */
export default observer(function BuderusAdapter({ holder }: HolderProps) {
  return (
    <>
      <ObjectHead holder={holder} />
      {stateCards(holder.record).map(({ title, values }) => (
        <Section key={title} title={title} look="card">
          {values.length > 0 && <Readings values={values} />}
        </Section>
      ))}
    </>
  );
});
