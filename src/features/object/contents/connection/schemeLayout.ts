import type { Port } from '../../../../controls/hardware/ports';

const largestScale = 0.6;
const margin = 28;
/** The type of the port for all radio devices. */
export const radioPort = 10;
const buttonTop = 173;
const widestButton = 46;
const gap = 4;
/** The y at which the line of the radio port turns to its button. */
const radioTurn = 160;

interface PlacedPort {
  port: Port;
  x: number;
  y: number;
  /** From the port to its button. */
  path: string;
  /** The button's left edge. */
  button: number;
}

/** Centres the ports in the view, and scales them to fit next to each other. */
export function layOutScheme(sidePorts: readonly Port[], width: number) {
  const ports = sidePorts.toSorted((one, other) => one.x - other.x);
  const [first, last] = [ports[0]?.x ?? 0, ports.at(-1)?.x ?? 0];
  const middleX = (first + last) / 2;
  const averageY = ports.reduce((sum, { y }) => sum + y, 0) / (ports.length || 1);
  const fitting = last > first ? (width - margin) / (last - first) : largestScale;
  const scale = Math.max(0, Math.min(largestScale, fitting));
  // Ports at the upper edge need no space above them.
  const portLine = ports.some(({ y }) => y < 40) ? 24 : 128;

  const buttonWidth = Math.max(0, Math.min(widestButton, width / (ports.length || 1) - gap));
  const placedPorts = ports.map((port, at): PlacedPort => {
    const x = width / 2 + (port.x - middleX) * scale;
    const y = portLine + (port.y - averageY) * scale;
    const buttonCentre = (width * (at + 0.5)) / ports.length;
    const path =
      port.type === radioPort
        ? `M${x} ${y}H${width * 0.92}V${radioTurn}L${buttonCentre} ${buttonTop}`
        : `M${x} ${y + 6}L${buttonCentre} ${buttonTop}`;
    return { port, x, y, path, button: buttonCentre - buttonWidth / 2 };
  });
  return {
    scale,
    left: width / 2 - middleX * scale,
    top: portLine - averageY * scale,
    buttonWidth,
    places: placedPorts,
  };
}
