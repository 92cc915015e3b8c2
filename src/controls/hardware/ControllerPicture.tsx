import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import styles from './controllerPicture.module.css';
import { boardOf, boardWidth, type ModelLine } from './ports';

interface ControllerPictureProps {
  line: ModelLine;
  /** The port to mark; without port and side, it is the button "УСТ". */
  port?: string;
  /** The side to show if nothing is marked. */
  side?: 'front' | 'back';
}

const buttonPosition = { x: 1600, y: 150 };

/** A controller's board, with one port or the set-up button marked. */
export const ControllerPicture = observer(function ControllerPicture({ line, port, side }: ControllerPictureProps) {
  const { name, height, ports } = boardOf(line);
  const markedPort = ports.find(({ id }) => id === port);
  const shownSide = markedPort?.side ?? side ?? 'front';
  const isButtonMarked = !port && !side;
  const markPosition = markedPort ?? (isButtonMarked ? buttonPosition : undefined);
  const label = markedPort?.label ?? (isButtonMarked ? 'УСТ' : '');
  return (
    <svg
      className={styles.picture}
      viewBox={`0 0 ${boardWidth} ${height}`}
      role="img"
      aria-label={`${translate('Controller')} ${label}`.trim()}
    >
      <rect className={styles.case} x="20" y="20" width={boardWidth - 40} height={height - 40} rx="56" />
      <rect className={styles.strip} x="60" y={height - 180} width={boardWidth - 120} height="130" rx="24" />
      {shownSide === 'front' && (
        <>
          <text className={styles.name} x="130" y="140">
            qelvoControl {name === 'lora' ? 'LoRa' : line}
          </text>
          {[0, 1, 2, ...(name === '4.0' ? [3] : [])].map((at) => (
            <circle key={at} className={styles.light} cx={150 + at * 80} cy="205" r="16" />
          ))}
          {name === 'lora' && <path className={styles.aerial} d="M1800 60v180M1755 80l45 50l45-50" />}
          <circle className={styles.button} cx={buttonPosition.x} cy={buttonPosition.y} r="56" />
          <text className={styles.caption} x={buttonPosition.x - 130} y={buttonPosition.y + 26} textAnchor="end">
            УСТ
          </text>
        </>
      )}
      {ports
        .filter((each) => each.side === shownSide)
        .map(({ id, label: caption, x, y }) => (
          <g key={id}>
            <rect className={styles.socket} x={x - 72} y={y - 42} width="144" height="84" rx="12" />
            <text className={styles.caption} x={x} y={y - 104} textAnchor="middle">
              {caption}
            </text>
          </g>
        ))}
      {markPosition && <circle className={styles.mark} cx={markPosition.x} cy={markPosition.y} r="100" />}
    </svg>
  );
});
