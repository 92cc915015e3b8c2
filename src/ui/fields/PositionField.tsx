import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Bound } from '../../core/bound';
import { translate } from '../../core/texts/translate';
import { type Position, readPosition, writePosition } from './position';
import { TextField, type TextFieldProps } from './TextField';
import { useTyping } from './useTyping';

interface PositionFieldProps extends Pick<TextFieldProps, 'label' | 'look' | 'placeholder' | 'trailing' | 'id'> {
  bound: Bound<Position>;
}

/** A field for a latitude and longitude. Unreadable text stays and is marked; an emptied field changes nothing. */
export const PositionField = observer(function PositionField({ bound, ...field }: PositionFieldProps) {
  /** The last unreadable text; dropped when the position changes. */
  const [refusal, setRefusal] = useState<{ text: string; positionText: string }>();
  const shownText = bound.value ? writePosition(bound.value) : '';
  if (refusal && refusal.positionText !== shownText) setRefusal(undefined);
  const refusedText = refusal?.text;
  const typing = useTyping(refusedText ?? shownText, !bound.isEnabled, (text) => {
    const position = readPosition(text);
    setRefusal(position || !text.trim() ? undefined : { text, positionText: shownText });
    if (position && writePosition(position) !== shownText) bound.set(position);
  });
  return (
    <TextField
      {...field}
      {...typing}
      error={typing.value === refusedText ? translate('Enter latitude and longitude') : undefined}
      isDisabled={!bound.isEnabled}
      whyNot={bound.whyNot}
      onEnter={(input) => input.blur()}
    />
  );
});
