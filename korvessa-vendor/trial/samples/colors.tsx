/*
 * Feeds the picked colour back into the picker and the background behind it.
 */
import { readableColor } from "korvessa-vendor/polished";
import { useState } from "korvessa-vendor/react";
import { Sketch } from "korvessa-vendor/react-color";

export default function Colors() {
  const [color, setColor] = useState("#336699");
  // The text colour is worked out from the background, so it stays readable after each pick.
  return (
    <div style={{ background: color, color: readableColor(color) }}>
      <Sketch color={color} presetColors={false} onChange={({ hex }) => setColor(hex)} />
    </div>
  );
}
