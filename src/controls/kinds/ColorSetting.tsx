import { observer } from 'mobx-react-lite';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import { useApp } from '../../ui/appContext';
import { ColourRow } from '../../ui/colours/ColourRow';
import { statusColour } from '../tones';
import { bindSetting, convert, type KindProps } from './kind';

/** The colour of a state; the catalog's by default. */
export default observer(function ColorSetting(props: KindProps<'color'>) {
  const { control, title } = props;
  const { theme } = useApp();
  const code = Number(control.path.split('.').at(-1));
  const tone = catalogIfLoaded()?.states.get(code)?.tone ?? 'muted';
  const bound = convert(
    bindSetting(props, control),
    (colour) => colour || undefined,
    (colour) => colour,
  );
  return <ColourRow title={title} bound={bound} defaultColour={statusColour({ tone }, 'page', theme.isDark)} />;
});
