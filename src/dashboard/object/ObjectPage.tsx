import { observer } from 'mobx-react-lite';
import { ObjectSettings } from '../../controls/ObjectSettings';
import { objectStatusText } from '../../core/catalog/binding/status';
import { settingsSections } from '../../core/catalog/settings';
import { CloudObject } from '../../core/objects/cloudObject';
import { useApp, useHub } from '../../ui/appContext';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';

interface ObjectPageProps {
  id: number;
  kind?: 1 | 2;
  tab?: string;
}

/** One object of the cloud, live for as long as its page. */
export default observer(function ObjectPage({ id, kind = 1 }: ObjectPageProps) {
  const { catalogs } = useApp();
  const { objects } = useHub();
  const { object } = useHolder(() => {
    const object = new CloudObject({ id, type: kind << 24 });
    return { object, open: () => objects.openObject(object), close: () => objects.closeObject(object) };
  });
  return (
    <PageFrame bar={<TitleBar title={object.name} />}>
      <Section look="card">
        <Row title={objectStatusText(object)} />
      </Section>
      {catalogs.current.view(object.type, settingsSections).map((section) => (
        <ObjectSettings key={section.id} object={object} section={section} />
      ))}
    </PageFrame>
  );
});
