import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef, useState } from 'react';
import { ToggleButton } from 'react-aria-components/ToggleButton';
import { ControllerPicture } from '../../../../controls/hardware/ControllerPicture';
import { boardOf, boardWidth, type ModelLine, type Port } from '../../../../controls/hardware/ports';
import { layOutScheme, radioPort } from './schemeLayout';
import styles from './schemeView.module.css';

interface SchemeViewProps {
  line: ModelLine;
  side: Port['side'];
  /** The port's id. */
  selectedId?: string;
  /** Called with undefined when the selected port is tapped again. */
  onSelect: (port?: string) => void;
}

/** A drawing of a controller, with lines from its ports to their buttons. */
export const SchemeView = observer(function SchemeView({ line, side, selectedId, onSelect }: SchemeViewProps) {
  const container = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => setWidth(entry!.contentRect.width));
    observer.observe(container.current!);
    return () => observer.disconnect();
  }, []);
  const { height, ports } = boardOf(line);
  const {
    scale,
    left,
    top,
    buttonWidth,
    places: placedPorts,
  } = layOutScheme(
    ports.filter((port) => port.side === side),
    width,
  );
  return (
    <div ref={container} className={styles.scheme}>
      <div className={styles.window}>
        <div
          className={styles.board}
          style={{ left, top, width: boardWidth * scale, height: height * scale, '--scale': scale }}
        >
          <ControllerPicture line={line} side={side} />
        </div>
      </div>
      <svg className={styles.lines} aria-hidden>
        {placedPorts.map(({ port, x, y, path }) => (
          <g key={port.id}>
            <circle cx={x} cy={y} r="6" />
            <path d={path} strokeDasharray={port.type === radioPort ? '4' : undefined} />
          </g>
        ))}
      </svg>
      {placedPorts.map(({ port, button }) => (
        <ToggleButton
          key={port.id}
          className={styles.port!}
          style={{ left: button, width: buttonWidth }}
          isSelected={port.id === selectedId}
          onChange={(isOn) => onSelect(isOn ? port.id : undefined)}
          data-testid={`connection.port.${port.id}`}
        >
          {port.label}
        </ToggleButton>
      ))}
    </div>
  );
});
