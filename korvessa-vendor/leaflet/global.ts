import L from "leaflet";

// The map's plug-ins look for it where a script element would have put it.
Object.assign(globalThis, { L });
