import type { ReactNode } from 'react';
import styles from './GlassPanel.module.css';

interface GlassPanelProps {
  /** Fully rounded ends by default. */
  radius?: number;
  padding?: number;
  hasShadow?: boolean;
  children: ReactNode;
}

/** The translucent background of bars and menus. */
export function GlassPanel({ radius = 999, padding = 0, hasShadow, children }: GlassPanelProps) {
  return (
    <div className={styles.panel} style={{ borderRadius: radius, padding }} data-raised={hasShadow || undefined}>
      {children}
    </div>
  );
}
