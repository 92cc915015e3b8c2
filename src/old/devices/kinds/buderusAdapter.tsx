import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { Section } from '../../../ui/rows/Section';
import { stateCards } from '../buderus/cards';
import { ObjectHead } from '../parts/ObjectHead';
import { Readings } from '../parts/Readings';

/** The state of a part of a Buderus installation. Its settings can only be changed at the installation itself. */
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
