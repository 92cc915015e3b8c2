import type { ModelLine } from '../../../../controls/hardware/ports';
import { typeCode } from '../../../../core/model/typeCode';

const names: Readonly<Record<string, ModelLine>> = {
  0: '3.0',
  1: '3.1',
  2: '3.2',
  3: '3.3',
  4: '4.0',
  V: 'Vudez',
  A: 'Varno',
  P: 'PRO',
};

/** For each type family, the keys of `names` for its variants from 0 on. */
const variants: Readonly<Record<number, string>> = {
  0x1001: '..0123.VAVA.4',
  0x1002: '..0123VAP',
  0x1003: '......0123VA0123VA3VA0123VAPPPPP',
  0x1004: '...0123VA3VAPP',
  0x1005: '....0123VA01233VAPPP',
  0x1006: '....0123VA01233VAPPP',
  0x1007: '....0123VA01233VAPPP',
  0x1008: '....0123VA01233VAPPP',
  0x1009: '....0123VA0123VA3VAPPP',
  0x100a: '...0123VA3VAPP',
  0x100b: '...0123VA3VAPP',
  0x100c: '......................0123VA0123VA0123VA...PPPPPPPPPPPPPPPPPPPPPP',
  0x100d: '....0123VA0123VAPPP',
  0x100e: '...PP',
  0x100f: '.....0123PPPP',
  0x1011: '..VAVAP',
  0x1012: '...VVAAPP',
  0x1013: '..0123P',
  0x1014: '.....0123VA0123VAVA23.23PPPPP',
  0x1015: '..0123VAP',
  0x1016: '...01230123VAPP',
  0x1017: '..0123P',
  0x1018: '...33AA',
  0x1019: '...3PP',
  0x101a: '...3PP',
  0x101b: '..3VAP',
  0x101c: '...PP',
  0x101d: '...PP',
  0x101e: '..0123P',
  0x101f: '..0123P',
  0x1020: '...PP',
  0x1023: '..3P',
  0x1024: '............2233333VVVVVVVVVAAAAAAAAAAAAAAPPPPPPPPPPP',
  0x1026: '..VAP',
  0x2001: '..0123VA',
  0x2002: '..0123',
  0x2003: '..0123A',
  0x2004: '..0123VA',
  0x2005: '..0123',
  0x2006: '..3VA',
  0x2007: '..3VA',
  0x2008: '..3VA',
  0x2009: '..3',
  0x200a: '..3A',
};

const plainModel40 = 0x1001006;

/** The hardware that an object of the new cabinet is or belongs to. */
export function modelLineOf(type: number): ModelLine {
  if (type === plainModel40) return '4.0';
  const { family } = typeCode(type);
  return names[variants[family >>> 12]?.[type - family] ?? ''] ?? '';
}
