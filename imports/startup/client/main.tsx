import "imports/startup/client/start-up";
