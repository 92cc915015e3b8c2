import { IconStyle, ModeIcon } from '../../../src/controls/modes/ModeIcon';
import { Icon } from '../../../src/ui/icons/Icon';
import { PulsingIcon } from '../../../src/ui/icons/PulsingIcon';
import { knownNames } from '../../knownNames';

const modes = 'flame radiator faucet pump summer cascade rotation request thermostat unknown'.split(' ');

export function Modes() {
  return (['classic', 'colorful'] as const).map((style) => (
    <IconStyle key={style} value={style}>
      {[true, false].map((isActive) => (
        <div key={`${isActive}`} style={{ display: 'flex', gap: 8, padding: 6, background: 'var(--card)' }}>
          {modes.map((name) => (
            <ModeIcon key={name} name={name} isActive={isActive} size={28} />
          ))}
        </div>
      ))}
    </IconStyle>
  ));
}

export function Pulse() {
  return (
    <div style={{ padding: 15 }}>
      <PulsingIcon isActive glow="var(--accent)">
        <Icon name="assets/icons/flame.svg" />
      </PulsingIcon>
    </div>
  );
}

export function All() {
  return (
    <div style={{ display: 'grid', gridTemplateColumns: 'repeat(6, 1fr)', gap: 6, padding: 8, fontSize: 7 }}>
      {knownNames.map((name) => (
        <div key={name} style={{ overflow: 'hidden' }}>
          <Icon name={name} />
          {name.replace(/^(qci|qelvo-icon)-/, '')}
        </div>
      ))}
    </div>
  );
}
