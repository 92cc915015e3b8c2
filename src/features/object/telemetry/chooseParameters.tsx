import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { decide } from '../../../ui/decide/decide';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import { CheckRow } from '../../../ui/rows/CheckRow';
import { Section } from '../../../ui/rows/Section';
import { lineName, measuredLines } from './measuredLines';
import styles from './telemetry.module.css';

/** Asks the user which parameters of an object to list. An empty choice means all. */
export function chooseParameters(
  navigator: AppNavigator,
  object: CloudObject,
  initialLines: readonly number[],
): Promise<readonly number[] | undefined> {
  return decide(navigator, (ask) =>
    ask<readonly number[]>({
      title: translate('Parameters'),
      content: (step) => <ParameterChoice object={object} initialLines={initialLines} onApply={step.answer} />,
    }),
  );
}

interface ParameterChoiceProps {
  object: CloudObject;
  initialLines: readonly number[];
  onApply: (lines: readonly number[]) => void;
}

const ParameterChoice = observer(function ParameterChoice({ object, initialLines, onApply }: ParameterChoiceProps) {
  const [lines, setLines] = useState(initialLines);
  const graph = measuredLines(object);
  return (
    <div className={styles.choice}>
      <Section>
        <CheckRow
          title={translate('All parameters')}
          isChecked={!lines.length}
          onChange={() => setLines([])}
          id="telemetry.lines.all"
        />
        {graph?.order.map((line) => (
          <CheckRow
            key={line}
            title={lineName(graph, line)}
            isChecked={lines.includes(line)}
            onChange={(isNow) => setLines(isNow ? [...lines, line] : lines.filter((other) => other !== line))}
            id={`telemetry.line.${line}`}
          />
        ))}
      </Section>
      <Button label={translate('Apply')} onPress={() => onApply(lines)} id="telemetry.lines.apply" />
    </div>
  );
});
