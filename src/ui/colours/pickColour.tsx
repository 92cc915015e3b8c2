import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { SheetFrame } from '../frames/SheetFrame';
import type { AppNavigator } from '../navigation/navigator';
import { parseColour } from '../theme/colours';
import { Palette } from './Palette';
import styles from './pickColour.module.css';
import { Swatch } from './Swatch';

const palettes = {
  named:
    'FF0000 DC143C 8B0000 FF4500 FFA500 FFC107 808000 00FF00 008000 006400 2E8B57 00BFFF 4682B4 0000FF FF69B4 696969 000000',
  grid: 'FFFFFF 000000 F44336 E91E63 9C27B0 673AB7 3F51B5 2196F3 00BCD4 009688 4CAF50 8BC34A CDDC39 FFEB3B FFC107 FF9800 FF5722 795548 9E9E9E 607D8B',
};

export interface ColourQuestion {
  title: string;
  /** Any colour that `parseColour` reads. If this is a getter, the open sheet follows it. */
  value?: string;
  /** A tap on a "named" colour chooses it at once; one of the "grid" must be saved. */
  palette: keyof typeof palettes;
}

/** The colour as "RRGGBB". */
const toDigits = (text: string | undefined) => text && parseColour(text)?.slice(1, 7);

const ColourSheet = observer(function ColourSheet(props: ColourQuestion & { close: (colour?: string) => void }) {
  const { title, value, palette, close } = props;
  const [markedColour, setMarkedColour] = useState<string>();
  const shownColour = markedColour ?? toDigits(value);
  const isGrid = palette === 'grid';
  return (
    <SheetFrame
      title={title}
      onCancel={() => close()}
      action={
        isGrid && <Button kind="text" label={translate('Save')} onPress={() => close(shownColour)} id="picker.save" />
      }
    >
      <div className={styles[palette]}>
        <Palette
          label={title}
          entries={palettes[palette].split(' ').map((colour) => ({
            value: colour,
            label: translate(`colour.${colour}`),
            look: (isChosen) => <Swatch colour={`#${colour}`} size={isGrid ? 36 : 44} isChosen={isChosen} />,
          }))}
          value={shownColour}
          onChoose={isGrid ? setMarkedColour : close}
          columns={isGrid ? 5 : undefined}
          id="colorPicker"
        />
      </div>
    </SheetFrame>
  );
});

/** Asks for a colour of a palette. Resolves with "RRGGBB". */
export function pickColour(navigator: AppNavigator, question: ColourQuestion): Promise<string | undefined> {
  return navigator.sheet(ColourSheet, question);
}
