interface CurvePoint {
  x: number;
  y: number;
}

/** Returns an SVG path through all points that never overshoots them (Steffen's interpolation). */
export function smoothPath(points: readonly CurvePoint[]): string {
  const round = (value: number) => Math.round(100 * value) / 100;
  const write = ({ x, y }: CurvePoint) => `${round(x)} ${round(y)}`;
  const widths = points.slice(1).map(({ x }, index) => x - points[index]!.x);
  const slopes = widths.map((width, index) => (width ? (points[index + 1]!.y - points[index]!.y) / width : 0));
  const tangents = points.map((_, index) => {
    const [before, after] = [slopes[index - 1], slopes[index]];
    if (before === undefined || after === undefined) return before ?? after ?? 0;
    if (before * after <= 0) return 0;
    const [left, right] = [widths[index - 1]!, widths[index]!];
    const mean = (before * right + after * left) / (left + right);
    return Math.sign(before) * 2 * Math.min(Math.abs(before), Math.abs(after), Math.abs(mean) / 2);
  });
  return points
    .map((point, index) => {
      const before = points[index - 1];
      if (!before) return `M${write(point)}`;
      const handleLength = widths[index - 1]! / 3;
      const startHandle = { x: before.x + handleLength, y: before.y + tangents[index - 1]! * handleLength };
      const endHandle = { x: point.x - handleLength, y: point.y - tangents[index]! * handleLength };
      return `C${write(startHandle)} ${write(endHandle)} ${write(point)}`;
    })
    .join('');
}
