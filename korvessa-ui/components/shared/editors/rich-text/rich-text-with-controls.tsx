import { CONTROL_SETS } from "./controls";
import type { ControlSet } from "./controls";
import { RichText } from "./rich-text";
import type { RichTextProps } from "./rich-text";

export type RichTextWithControlsProps = RichTextProps &
  Readonly<{
    /** The toolbar, by its name. */
    controlSet?: ControlSet | undefined;
    /** Whether pictures can be put into the text. */
    enableImageControl?: boolean | undefined;
  }>;

/** The editor with one of the system's own toolbars, so that who shows it need not load these first. */
export default function RichTextWithControls({
  controlSet = "text",
  enableImageControl = true,
  controls = CONTROL_SETS[controlSet === "text" && !enableImageControl ? "textWithoutImages" : controlSet],
  ...rest
}: RichTextWithControlsProps) {
  return <RichText {...rest} controls={controls} />;
}
