import { translate } from '../../../core/texts/translate';
import { SheetFrame } from '../../../ui/frames/SheetFrame';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import styles from '../billing.module.css';

/** What the paid tariff gives. */
export default function PremiumFunctions({ close }: { close: () => void }) {
  return (
    <SheetFrame title={translate('Функции «Премиум»')} onCancel={close}>
      <div className={styles.sheet}>
        <Section>
          <Row title={translate('Хранение истории')} value={translate('365 дней')} height={1.2} />
        </Section>
      </div>
    </SheetFrame>
  );
}
