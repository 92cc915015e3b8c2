import type { ReactNode } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { DelayRow } from '../parts/DelayRow';

/** When a device reports an alarm. `children` are further rows. */
export const DelaySection = ({ holder, children }: HolderProps & { children?: ReactNode }) => (
  <Section title={translate('Notifications')} look="card">
    <DelayRow holder={holder} />
    {children}
  </Section>
);
