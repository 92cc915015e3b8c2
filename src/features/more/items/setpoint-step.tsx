import type { ItemHandler } from '../../../controls/settingsForm/form';
import { catalogText } from '../../../core/texts/catalogTexts';
import { StepSample } from '../StepSample';

const hints: Readonly<Record<string, string>> = { '0.1': 'Tenth', '0.5': 'Half', '1': 'Whole' };

export default (): ItemHandler => ({
  chosen: (step) => <StepSample step={String(step)} />,
  below: (step) => (
    <>
      {catalogText(`app.setpointStep${hints[String(step)] ?? hints['0.1']}Hint`)}
      <StepSample step={String(step)} />
    </>
  ),
});
