/*
 * Draws three rows of pill buttons that drive one gallery, and holds no state of its own. As a
 * MobX observer it draws again when the gallery fields that it read change. Choosing a state or a
 * control, or resetting, replaces the samples, while the lock and the reported values change the
 * open ones in place. The gallery has to be open before this is drawn, because the main object is
 * taken from the first sample.
 */
import { observer } from 'mobx-react-lite';
import { touchSetpoint } from '../../core/catalog/binding/controlBinding';
import { Button } from '../../ui/basics/Button';
import { type Gallery, type PreviewState, previewStates } from './gallery';
import styles from './gallery.module.css';
import { sampleValues } from './sampleValues';

/** The buttons that choose the control, its state and its size. */
export const Tools = observer(function Tools({ gallery }: { gallery: Gallery }) {
  const { entries, selectedIndex, state, width, textScale, mainObject, selectedEntry } = gallery;
  const { control } = selectedEntry.entry;
  // Computed on each draw from the object as it is now, since the choices that a select offers can
  // depend on the object's other values.
  const values = sampleValues(control, mainObject);
  // Any scale above 1 shows as selected, but a press tests for exactly 1. An address with
  // scale=1.25 therefore starts selected, the first press gives 1 and the next one 1.5.
  const isLarge = textScale > 1;
  return (
    <>
      <div className={styles.tools}>
        {Object.entries(previewStates).map(([name, label]) => (
          <Button
            key={name}
            kind="pill"
            label={label}
            isSelected={name === state}
            onPress={() => gallery.setState(name as PreviewState)}
            id={`gallery.state.${name}`}
          />
        ))}
        {[320, 430, 800].map((pixels) => (
          <Button
            key={pixels}
            kind="pill"
            label={`${pixels} px`}
            isSelected={pixels === width}
            onPress={() => gallery.setWidth(pixels)}
            id={`gallery.width.${pixels}`}
          />
        ))}
        <Button
          kind="pill"
          label="Текст 150%"
          isSelected={isLarge}
          onPress={() => gallery.setTextScale(textScale === 1 ? 1.5 : 1)}
        />
        <Button
          kind="pill"
          label="Блокировка"
          isSelected={mainObject.isBlocked}
          onPress={() => gallery.setBlocked(!mainObject.isBlocked)}
        />
        <Button
          kind="pill"
          label="Другое значение"
          onPress={() => gallery.reportValues(values.changed)}
          id="gallery.other"
        />
        {control.kind === 'readout' && (
          <>
            <Button kind="pill" label="Нет даты" onPress={() => gallery.reportValues(values.empty)} />
            <Button kind="pill" label="Нулевая дата" onPress={() => gallery.reportValues(values.minimum)} />
          </>
        )}
        {control.id === touchSetpoint.id && (
          <Button kind="pill" label="Нет уставки" onPress={() => gallery.reportValues(values.empty)} />
        )}
      </div>
      <div className={styles.tools}>
        {entries.map(({ label }, at) => (
          <Button
            key={label}
            kind="pill"
            label={label}
            isSelected={at === selectedIndex}
            onPress={() => gallery.selectEntry(at)}
            id={`gallery.control.${label}`}
          />
        ))}
      </div>
      <div className={styles.tools}>
        <Button
          kind="pill"
          icon="qelvo-icon-rotate"
          label="Сброс"
          onPress={() => gallery.restart()}
          id="gallery.reset"
        />
      </div>
    </>
  );
});
