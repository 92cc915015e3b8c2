import { brandOf } from '../../../src/ui/theme/brands';
import { Logo, LogoName } from '../../../src/ui/theme/Logo';

const colours = ['page', 'grouped', 'card', 'picker', 'fill', 'quiet', 'tile', 'edge', 'round', 'line', 'accent'];

export function Colours() {
  return (
    <div style={{ display: 'grid', gridTemplateColumns: 'repeat(4, 1fr)', gap: 8, padding: 15 }}>
      {colours.map((name) => (
        <div
          key={name}
          style={{ height: 56, background: `var(--${name})`, border: '1px solid var(--line)', fontSize: 12 }}
        >
          {name}
        </div>
      ))}
    </div>
  );
}

export function Logos() {
  return [brandOf(), brandOf('vireo')].map((brand) => (
    <div key={brand.key} style={{ display: 'flex', gap: 20, alignItems: 'center', padding: 15 }}>
      <Logo brand={brand} width={133} height={118} />
      <Logo brand={brand} width={32} height={36} />
      <LogoName brand={brand} />
    </div>
  ));
}
