import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { DelayRow } from '../parts/DelayRow';

export const DelaySection = ({ holder }: HolderProps) => (
  <Section title={translate('Notifications')} look="card">
    <DelayRow holder={holder} />
  </Section>
);
