import type { Rule } from "korvessa-styles/styles/style-module";

type Looks = Readonly<{ button: Rule; linkColor: string | undefined; linkSize: string | undefined }>;

/** A call to action whose kind stands in its class: a button, a link, or none. */
export const callToAction = ({ button, linkColor, linkSize }: Looks): Rule => ({
  "&.btn": { extend: button, marginTop: 28 },
  "&.link": {
    display: "block",
    marginTop: 12,
    color: linkColor,
    fontSize: linkSize,
    fontWeight: "600",
    textDecoration: "none",
    "&:hover": { textDecoration: "underline" },
  },
  "&.none": { display: "none" },
});
