// The backend's client wants one to exist as soon as it is loaded; tests that listen to changes bring their own.
globalThis.WebSocket = class {} as unknown as typeof WebSocket;
