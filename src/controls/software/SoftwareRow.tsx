import { observer } from 'mobx-react-lite';
import { mainSoftware, softwareName } from '../../core/catalog/binding/facts';
import { softwareState } from '../../core/catalog/binding/software';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { Row } from '../../ui/rows/Row';

interface SoftwareRowProps {
  object: CloudObject;
  title: string;
  onPress?: () => void;
  id?: string;
}

/** Opens a software update, and shows whether one is available. */
export const SoftwareRow = observer(function SoftwareRow({ object, title, onPress, id }: SoftwareRowProps) {
  const state = softwareState(object.ownJson);
  const updateText =
    state === 'actual'
      ? translate('software.upToDate')
      : state && translate('software.available', softwareName(state.version));
  return (
    <Row
      title={title}
      description={
        <>
          {translate('software.current', mainSoftware(object) || '—')}
          {updateText && <br />}
          {updateText}
        </>
      }
      isDisabled={!onPress}
      onPress={onPress}
      id={id}
    />
  );
});
