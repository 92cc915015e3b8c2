import { observer } from 'mobx-react-lite';
import { textForm } from '../../core/catalog/members';
import { Row } from '../../ui/rows/Row';
import type { KindProps } from './kind';

/** A value that nobody sets. */
export default observer(function Readout({ object, control, title }: KindProps<'readout'>) {
  const value = object.valueAt(control.path);
  return <Row title={title} value={value == null ? '—' : textForm(value) + control.unit} />;
});
