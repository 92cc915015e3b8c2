import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { objectStatus } from '../../core/catalog/binding/status';
import { currentCatalog } from '../../core/catalog/catalog';
import type { LocalCommand } from '../../core/catalog/samples/localCommands';
import { caseGroups, previewCases } from '../../core/catalog/samples/previewCases';
import { typeName } from '../../core/catalog/typeFacts';
import type { CloudObject } from '../../core/objects/cloudObject';
import { Button } from '../../ui/basics/Button';
import { FoldingSection } from '../../ui/choices/FoldingSection';
import type { TileGallery } from './tileGallery';
import styles from './tileGallery.module.css';

interface SampleControlsProps {
  gallery: TileGallery;
  type: number;
}

/** The preview cases of a sample object, and the commands that its tiles have sent. */
export const SampleControls = observer(function SampleControls({ gallery, type }: SampleControlsProps) {
  const [cases] = useState(() => previewCases(type));
  const shownCase = gallery.caseOf(type);
  const code = `0x${type.toString(16)}`;
  const groups = Object.entries(caseGroups).map(([group, title]) => ({
    group,
    title,
    members: cases.filter((known) => known.group === group),
  }));
  return (
    <section className={styles.sample}>
      <h3>{currentCatalog().view(type, typeName) || `Тип ${type}`}</h3>
      <p>{`${code} · ${shownCase}`}</p>
      {gallery.commandsOf(type).map((sent) => (
        <SentCommand key={sent.id} gallery={gallery} object={gallery.objects.get(type)!} command={sent} />
      ))}
      {groups.map(
        ({ group, title, members }) =>
          members.length > 0 && (
            <FoldingSection key={group} title={title} isOpenAtFirst={group === 'status'}>
              {() => (
                <div className={styles.choices}>
                  {members.map((member) => (
                    <Button
                      key={member.id}
                      kind="pill"
                      label={member.title}
                      isSelected={member.id === shownCase}
                      onPress={() => gallery.showCase(member)}
                      id={`gallery.scenario.${member.id}.${code}`}
                    />
                  ))}
                </div>
              )}
            </FoldingSection>
          ),
      )}
    </section>
  );
});

interface SentCommandProps {
  gallery: TileGallery;
  object: CloudObject;
  command: LocalCommand;
}

/** A sent command, with buttons that simulate the cloud's responses. */
const SentCommand = observer(function SentCommand({ gallery: { commands }, object, command }: SentCommandProps) {
  const { answer, outcome, hasReported } = command;
  const isOpen = answer === 'waiting';
  const isJudged = answer === 'failed' || outcome !== undefined;
  const canReport = answer !== 'failed' && outcome !== 1 && !hasReported;
  const steps: [name: string, label: string, isPossible: boolean, play: () => void][] = [
    ['post', 'Ответ POST', isOpen, () => commands.answer(command)],
    ['http-error', 'Ошибка POST', isOpen, () => commands.answer(command, true)],
    ['success', 'Успех SSE', !isJudged, () => commands.finish(command)],
    ['refuse', 'Отказ SSE', !isJudged, () => commands.finish(command, true)],
    ['data', 'Подтвердить данные', canReport, () => commands.report(command)],
  ];
  return (
    <div className={styles.command}>
      <p>{`Команда ${command.command} · ${command.id}`}</p>
      <p>{stageOf(command)}</p>
      <p>{`Статус: ${object.storedValueAt('state.status') ?? '—'} → ${objectStatus(object).code ?? '—'}`}</p>
      <div className={styles.choices}>
        {steps.map(([name, label, isPossible, play]) => (
          <Button
            key={name}
            kind="pill"
            label={label}
            isDisabled={!isPossible}
            onPress={play}
            id={`gallery.command.${name}.${object.id}`}
          />
        ))}
      </div>
      <p>Без ответа — задержка; через 30 с модель снимает ожидание.</p>
    </div>
  );
});

function stageOf({ answer, outcome, hasReported }: LocalCommand): string {
  if (answer === 'failed') return 'Ошибка POST';
  if (answer === 'timedOut') return 'Таймаут 30 с';
  const result = outcome === undefined ? 'ожидает' : outcome === 0 ? 'успех' : 'отказ';
  const post = answer === 'given' ? 'ответил' : 'ожидает';
  return `POST: ${post} · SSE: ${result} · данные: ${hasReported ? 'пришли' : 'ожидают'}`;
}
