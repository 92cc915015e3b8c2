/*
 * Shows the colour rows and the pickers for accent and scheme. The chosen values live in the
 * pieces and last until the page is loaded again. The pickers also need a theme, which the
 * showcase app doesn't have, so Looks wraps them in a context that adds one.
 */
import { useState } from 'react';
import type { App } from '../../../src/core/app';
import { bind } from '../../../src/core/bound';
import { AppContext, useApp } from '../../../src/ui/appContext';
import { AccentPicker } from '../../../src/ui/colours/AccentPicker';
import { ColourRow } from '../../../src/ui/colours/ColourRow';
import { SchemePicker } from '../../../src/ui/colours/SchemePicker';
import { Section } from '../../../src/ui/rows/Section';
import { Theme } from '../../../src/ui/theme/theme';
import { useBound } from '../useBound';

/**
 * The first row has a colour from the start and uses the grid palette. The second begins without a
 * value, so its default colour comes into play.
 */
export function Rows() {
  const closed = useBound('2196F3');
  const [colour, setColour] = useState<string>();
  return (
    <Section title="Датчик" look="card">
      <ColourRow title="Контакт замкнут" bound={closed} palette="grid" id="closed" />
      <ColourRow title="Контакт разомкнут" bound={bind(() => colour, setColour)} defaultColour="#9e9e9e" id="open" />
    </Section>
  );
}

export function Looks() {
  // The initializer runs on mount, so later renders keep the same Theme and whatever was changed
  // in it.
  const [theme] = useState(() => {
    const own = new Theme();
    // Takes over the brightness that the page already has, so that the pickers match `&dark`. It
    // is read once and doesn't follow later changes.
    own.isDark = document.documentElement.dataset.brightness === 'dark';
    return own;
  });
  const accent = useBound('teal');
  const scheme = useBound(2);
  // Copies the app's fields and adds the theme; the app object that other pieces use stays as it
  // was.
  return (
    <AppContext value={{ ...useApp(), theme } as App}>
      <Section title="Вид приложения" look="card">
        <SchemePicker
          title="Тема"
          bound={scheme}
          options={[
            { value: 0, label: 'Светлая' },
            { value: 1, label: 'Тёмная' },
            { value: 2, label: 'Как на телефоне' },
          ]}
        />
        <AccentPicker title="Цвет" description="Им отмечено то, чего можно коснуться." bound={accent} />
      </Section>
    </AppContext>
  );
}
