import { useState } from 'react';
import { currentCatalog } from '../../../src/core/catalog/catalog';
import { settingsSections } from '../../../src/core/catalog/settings';
import { ObjectSettings } from '../../../src/controls/ObjectSettings';
import { useApp } from '../../../src/ui/appContext';
import { SampleHome } from '../sampleHome';

/** All settings of a sample object: ?piece=controls.Settings&type=0x100C001 */
export function Settings() {
  const { notices } = useApp();
  const type = Number(new URLSearchParams(location.search).get('type') ?? '0x1014001');
  const [object] = useState(() => new SampleHome(notices).open(type));
  const sections = currentCatalog().view(type, settingsSections);
  return sections.map((section) => <ObjectSettings key={section.id} object={object} section={section} />);
}
