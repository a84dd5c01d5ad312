import { addTexts } from "korvessa-utilities/i18n";

/** The texts of this package that communities cannot reword. */
addTexts({
  common: {
    ok: "OK",
    removeConfirmation: {
      widgets:
        "Are you sure you want to delete this widget and all its contents from this page? This can not be undone.",
    },
  },
  widgetTypes: {
    lists: { name: "Lists" },
    essentials: { name: "Essentials" },
    advanced: { name: "Advanced" },
    blueprints: { name: "Blueprints" },
    media: { name: "Media" },
    social: { name: "Social" },
    gamification: { name: "Gamification" },
  },
});
