import L from "korvessa-vendor/leaflet";

type Options = Readonly<{
  html: string;
  className?: string;
  iconSize?: [number, number];
  iconAnchor?: [number, number];
}>;

/** A marker's icon that is a piece of markup, without a shadow. */
export class HtmlIcon extends L.DivIcon {
  constructor({ className = "", ...options }: Options) {
    super({ className, ...options });
  }
}
