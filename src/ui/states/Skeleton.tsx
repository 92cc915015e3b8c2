import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { translate } from '../../core/texts/translate';
import styles from './Skeleton.module.css';

interface SkeletonProps {
  /** "list" is one card of objects, "cards" a card for each, "settings" rows with a value, "board" the tiles. */
  kind: 'list' | 'cards' | 'settings' | 'board';
  rows?: number;
}

/** Grey placeholder shapes for content that is loading. */
export const Skeleton = observer(function Skeleton({ kind, rows = 6 }: SkeletonProps) {
  return (
    <div className={`${styles.skeleton} ${styles[kind]}`} role="status" aria-label={translate('Loading')}>
      {kind === 'board'
        ? tiles
        : Array.from({ length: rows }, (_, index) => <Row key={index} index={index} kind={kind} />)}
    </div>
  );
});

const widths = [72, 55, 80, 60, 68, 50];

function Row({ index, kind }: { index: number; kind: SkeletonProps['kind'] }) {
  const width = widths[index % widths.length]!;
  return (
    <div className={styles.row}>
      {kind !== 'settings' && <Bar width="24px" height={24} />}
      <div className={styles.lines}>
        <Bar width={`${width}%`} height={14} />
        {kind !== 'settings' && <Bar width="40%" height={10} />}
      </div>
      <Bar width={kind === 'cards' ? '12px' : '32px'} height={12} />
    </div>
  );
}

function Bar({ width, height }: { width: string; height: number }) {
  return <span className={styles.bar} style={{ width, '--bar': `${height}px` }} />;
}

function Tile({ isCompact, children }: { isCompact?: boolean; children: ReactNode }) {
  return (
    <div className={styles.tile}>
      <div className={styles.head}>
        <Bar width="16px" height={18} />
        <div className={styles.lines}>
          <Bar width={isCompact ? '80%' : '36%'} height={8} />
          <Bar width="28%" height={5} />
        </div>
      </div>
      <Bar width={isCompact ? '82%' : '55%'} height={12} />
      <div className={styles.head}>{children}</div>
    </div>
  );
}

const heating = (
  <Tile>
    <Bar width="10%" height={12} />
    {['12%', '12%', '12%', '36%'].map((width, at) => (
      <Bar key={at} width={width} height={28} />
    ))}
  </Tile>
);

const system = (
  <Tile>
    <Bar width="12%" height={20} />
    <Bar width="20%" height={8} />
  </Tile>
);

const compactSystem = (
  <Tile isCompact>
    <Bar width="18px" height={14} />
    <Bar width="45%" height={8} />
  </Tile>
);

const chart = (
  <Tile>
    <Bar width="20%" height={20} />
    <Bar width="70%" height={28} />
  </Tile>
);

const tiles = (
  <>
    {heating}
    <div className={styles.pair}>
      {compactSystem}
      {compactSystem}
    </div>
    {chart}
    {heating}
    {system}
    {heating}
  </>
);
