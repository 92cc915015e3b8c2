import type { Brand } from '../../core/look';

/** The brand's logo, fitted into its box without distortion. */
export function Logo({ brand, width, height }: { brand: Brand; width: number; height: number }) {
  return (
    <svg viewBox="0 0 90 80" width={width} height={height} role="img" aria-label={brand.name} fill={brand.colour}>
      {brand.key === 'vireo' ? (
        <>
          <path d="M4,8C30,8 44,26 45,76C20,70 4,44 4,8Z" fill="#2B5A92" />
          <path d="M86,8C60,8 46,26 45,76C70,70 86,44 86,8Z" />
        </>
      ) : (
        <path d={defaultLogo} />
      )}
    </svg>
  );
}

/** A house around a dial. */
const defaultLogo =
  'M39.2,3.2a9,9 0 0 1 11.6,0L84,31a10,10 0 0 1 2.2,12.8L71,74a9,9 0 0 1 -8,5H27a9,9 0 0 1 -8,-5L3.8,43.8A10,10 0 0 1 6,31Z' +
  'M45,22a22,22 0 1 0 13.8,39.1l5,5l5.6,-5.6l-5,-5A22,22 0 0 0 45,22Z' +
  'M45,30a14,14 0 0 1 13.4,18l-5.6,-5.6l-5.6,5.6l5.8,5.8A14,14 0 1 1 45,30Z';

/** The brand's name, 24 pixels high. */
export function LogoName({ brand }: { brand: Brand }) {
  const width = brand.key === 'vireo' ? 89 : 164.5;
  return (
    <svg viewBox={`0 0 ${width} 24`} width={width} height={24} role="img" aria-label={brand.name} fill="var(--title)">
      <text x="0" y="19" textLength={width} fontFamily="var(--heading-font)" fontWeight="700" fontSize="24">
        {brand.name}
      </text>
    </svg>
  );
}
