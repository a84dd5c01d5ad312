/** Has to be loaded before the modules that read them. */
globalThis.korvessaSettings = { public: { isApp: true }, loginQrCodeSecret: "badge key" };
