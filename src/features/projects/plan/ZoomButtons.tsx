import type { ReactNode } from 'react';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import styles from './plan.module.css';
import type { PlanView } from './planView';

interface ZoomButtonsProps {
  view: PlanView;
  /** More buttons beside them. */
  children?: ReactNode;
}

/** For users who can't pinch. */
export function ZoomButtons({ view, children }: ZoomButtonsProps) {
  const button = (icon: string, label: string, factor: number, id: string) => (
    <Button kind="round" icon={icon} label={label} onPress={() => view.zoomBy(factor)} id={id} />
  );
  return (
    <div className={styles.zoom}>
      {button('plus', translate('Zoom in'), 1.2, 'project.zoomIn')}
      {button('minus', translate('Zoom out'), 0.8, 'project.zoomOut')}
      {children}
    </div>
  );
}
