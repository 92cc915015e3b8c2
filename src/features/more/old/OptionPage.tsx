import { ChoiceList } from '../../../ui/choices/ChoiceList';
import type { OptionQuestion } from '../../../ui/choices/pickOption';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { Section } from '../../../ui/rows/Section';

interface OptionPageProps extends Pick<OptionQuestion<string>, 'title' | 'options' | 'value'> {
  close: (value?: string) => void;
}

/** The options of a setting. A tap on one closes the page. */
export default function OptionPage({ title, options, value, close }: OptionPageProps) {
  return (
    <PageFrame bar={<TitleBar title={title} />}>
      <Section look="card">
        <ChoiceList label={title} options={options} value={value} onChoose={close} id="more.option" />
      </Section>
    </PageFrame>
  );
}
