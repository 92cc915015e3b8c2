import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { useApp } from '../../ui/appContext';
import { Logo, LogoName } from '../../ui/theme/Logo';
import styles from './SignInPage.module.css';

/** The width of the logo on the splash screen, from which it moves to its place. */
const startWidth = 133;

export const Brand = observer(function Brand() {
  const { theme, login } = useApp();
  const logo = useRef<HTMLButtonElement>(null);

  useLayoutEffect(() => {
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    const { left, top, width, height } = logo.current!.getBoundingClientRect();
    const x = innerWidth / 2 - (left + width / 2);
    const y = innerHeight / 2 - (top + height / 2);
    const startStyle = { transform: `translate(${x}px, ${y}px) scale(${startWidth / width})` };
    const timing = {
      delay: 92,
      duration: 621,
      fill: 'backwards',
      easing: 'cubic-bezier(0.645, 0.045, 0.355, 1)',
    } as const;
    logo.current!.animate([startStyle, { transform: 'none' }], timing);
  }, []);

  return (
    <header className={styles.brand}>
      {/* Ten taps show the developer options; there is no visible hint. */}
      <button ref={logo} className={styles.logo} tabIndex={-1} data-testid="login.logo" onClick={() => login.tapLogo()}>
        <Logo brand={theme.brand} width={126} height={112} />
      </button>
      <div className={styles.name}>
        <LogoName brand={theme.brand} />
      </div>
    </header>
  );
});
