/*
 * Lets the user pick one of three sample controllers and passes it to the page that asks for the
 * network. The sample stands in for the real controller, whose serial number isn't known here.
 * Nothing is sent from this page, and it doesn't wait for the outcome of the next one.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { useNavigator } from '../../../ui/navigation/page';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { CheckRow } from '../../../ui/rows/CheckRow';
import { Section } from '../../../ui/rows/Section';
import type { GuidedController } from './controller';
import styles from './guide.module.css';
import NetworkEntryPage from './NetworkEntryPage';

/**
 * The constant keeps the same objects between renders, which the check mark needs: it compares by
 * identity, so rebuilt objects would never match the chosen one.
 */
const samples: readonly GuidedController[] = [
  { line: '4.0', serial: '123456789QC4', isSample: true },
  { line: '3.3', serial: '123456789QC3', isSample: true },
  { line: '3.2', serial: '123456789012345', isSample: true },
];

/** The set-up of a controller that the app doesn't know yet. Only asks for its generation. */
export default observer(function GenerationPage() {
  const navigator = useNavigator();
  // Undefined until a row is chosen, which keeps the button disabled. Pressing the chosen row
  // again sets the same sample, so a choice can't be undone.
  const [sample, setSample] = useState<GuidedController>();
  return (
    <PageFrame bar={<TitleBar title={translate('Wi-Fi')} />}>
      <div className={styles.versions}>
        <Section look="card">
          {samples.map((each) => (
            <CheckRow
              key={each.line}
              icon="assets/icons/equp/icon_equip_14725.svg"
              title={translate('wifiGuide.version', each.line)}
              isChecked={each === sample}
              onChange={() => setSample(each)}
              id={`wifi.version.${each.line}`}
            />
          ))}
        </Section>
      </div>
      <div className={styles.page}>
        <Button
          kind={sample ? 'main' : 'plain'}
          label={translate(sample ? 'Continue' : 'Select version')}
          isDisabled={!sample}
          onPress={() => void navigator.push(NetworkEntryPage, { sample })}
          id="wifi.continue"
        />
      </div>
    </PageFrame>
  );
});
