/// <reference types="vite/client" />

/** The moment this build was made, the same text that /version.json serves. */
declare const __BUILD_ID__: string;

interface ImportMetaEnv {
  readonly VITE_SUPABASE_URL?: string;
  readonly VITE_SUPABASE_ANON_KEY?: string;
  /** Where `npm run functions` answers for a hosted project. */
  readonly VITE_FUNCTIONS_URL?: string;
  /** Where the site is served, for the native shell, which runs from an origin of its own. */
  readonly VITE_SITE_URL?: string;
  /** Hosts, by comma, on which the site is only previewed and runs without its worker. */
  readonly VITE_PREVIEW_HOSTS?: string;
  /** Services that fill forms in; without a setting the public ones answer. */
  readonly VITE_CNPJ_LOOKUP_URL?: string;
  readonly VITE_CEP_LOOKUP_URL?: string;
  readonly VITE_GEOCODER_URL?: string;
  /** A routing server that speaks as OSRM does. */
  readonly VITE_ROUTING_URL?: string;
  /** When the sample company, where the app runs on one, will have no visits left. */
  readonly VITE_SAMPLE_UNTIL?: string;
  /** The ground of maps, as in "https://tile.openstreetmap.org/{z}/{x}/{y}.png". */
  readonly VITE_MAP_TILES_URL?: string;
}
