import { observer } from 'mobx-react-lite';
import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { runCommand } from '../../../controls/runCommand';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { Hint } from '../../../ui/choices/Hint';
import { Icon } from '../../../ui/icons/Icon';
import { textWidth } from '../../../ui/theme/textWidth';
import { layOutReadings, widthInTwoLines } from './readingGrid';
import { type Amount, isGsmDown, lastMessage, type Reading, type ReadingList, readingsOf } from './readings';
import styles from './Readings.module.css';

/** The readings of an object with their captions, in as many columns as fit. */
export const Readings = observer(function Readings({ object }: { object: CloudObject }) {
  const { single, lists } = readingsOf(object);
  const grid = useRef<HTMLDivElement>(null);
  const width = useTextRoom(grid);
  const rows = layOutReadings(
    single.map((reading, at) => ({ at, reading, ...widthsOf(object, reading) })),
    width,
  );
  return (
    <>
      <div
        ref={grid}
        className={styles.grid}
        data-targets={single.some(({ target }) => target) || undefined}
        data-testid="object.readings"
      >
        {rows.map((row) => (
          <div key={row[0]!.at} className={styles.row}>
            {row.map((cell) => (
              <Cell key={cell.at} object={object} {...cell} />
            ))}
          </div>
        ))}
      </div>
      {lists.map((list, at) => (
        // The catalog can have two lists with the same path.
        <List key={at} list={list} />
      ))}
    </>
  );
});

const valueSize = 16;
const unitSize = 11;
const captionSize = 11;
const hintSize = 14;
const refreshWidth = 20;

/** The widths of a reading's value, its button, its caption in two lines, and of the cell that holds them. */
function widthsOf(object: CloudObject, { id, caption, hint, value }: Reading) {
  const widthOf = ({ text, unit = '' }: Amount) =>
    valueSize * textWidth(text) + (unit ? unitSize * textWidth(` ${unit}`) : 0);
  const valueWidth = 'text' in value ? widthOf(value) : 2 * Math.max(...value.map(widthOf)) + 8;
  const buttonWidth = id === lastMessage && !isGsmDown(object) ? refreshWidth : 0;
  const captionWidth =
    captionSize * widthInTwoLines(caption, (text) => textWidth(text, 700)) + (hint ? hintSize + 2 : 0);
  const neededWidth = Math.max(valueWidth + buttonWidth, captionWidth) + 18;
  return { valueWidth, buttonWidth, captionWidth, neededWidth };
}

interface CellProps extends Omit<ReturnType<typeof widthsOf>, 'neededWidth'> {
  object: CloudObject;
  reading: Reading;
  /** How many columns the cell fills. */
  span: number;
}

const Cell = observer(function Cell(props: CellProps) {
  const { object, reading, span, valueWidth, buttonWidth, captionWidth } = props;
  const { id, value, caption, hint, target } = reading;
  return (
    <div
      className={styles.cell}
      style={{ flexGrow: span, '--value': valueWidth, '--button': `${buttonWidth}px`, '--caption': captionWidth }}
      data-testid={`object.reading.${id}`}
    >
      <p className={styles.value}>
        <Value value={value} />
        {buttonWidth > 0 && <RefreshMessage object={object} />}
      </p>
      <p className={styles.caption}>
        {hint ? (
          <Hint text={hint}>
            {caption}
            <Icon name="info" size={hintSize} />
          </Hint>
        ) : (
          caption
        )}
      </p>
      <p className={styles.target}>{target}</p>
    </div>
  );
});

/** The width of an element, divided by the text scale. */
function useTextRoom(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const measure = () => {
      const { clientWidth } = element.current!;
      const scale = Number(getComputedStyle(element.current!).getPropertyValue('--text-scale')) || 1;
      setWidth(clientWidth / scale);
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return width;
}

const Value = observer(function Value({ value }: Pick<Reading, 'value'>) {
  if ('text' in value) return <AmountText amount={value} />;
  const [min, max] = value;
  return (
    <>
      <span className={styles.end}>
        <AmountText amount={min} />
        <small>{translate('range minimum')}</small>
      </span>
      <span className={styles.end}>
        <AmountText amount={max} />
        <small>{translate('range maximum')}</small>
      </span>
    </>
  );
});

function AmountText({ amount: { text, unit, isMissing } }: { amount: Amount }) {
  return (
    <span data-missing={isMissing || undefined}>
      {text}
      {unit && <small> {unit}</small>}
    </span>
  );
}

const refreshBalanceCommand = 16;

/** Makes the controller ask the operator for the balance, which arrives as a new message. */
const RefreshMessage = observer(function RefreshMessage({ object }: { object: CloudObject }) {
  const { notices } = useApp();
  const key = `${lastMessage}.refresh`;
  const label = translate('Refresh');
  return (
    <Button
      kind="round"
      icon="qelvo-icon-rotate"
      label={label}
      isBusy={object.isPathPending(key)}
      onPress={() => void runCommand(object, notices, refreshBalanceCommand, key, label)}
    />
  );
});

/** A list of values under one caption. */
function List({ list: { caption, entries } }: { list: ReadingList }) {
  return (
    <section className={styles.list}>
      <h2 className={styles.title}>{caption}</h2>
      <ul>
        {entries.map(({ label, text, details }, at) => (
          <li key={at} className={styles.entry}>
            {label && <span>{label}</span>}
            {text && <b>{text}</b>}
            {details && <small>{details}</small>}
          </li>
        ))}
      </ul>
    </section>
  );
}
