/*
 * Turns stored ERP settings, which may have gaps, and a separately passed token into a complete
 * set, and offers small helpers for times of day, status labels and readable JSON.
 */
import { parseJsonLeniently } from '@/shared/json';

export type ErpSendSettings = {
  erp_api_url: string;
  erp_api_token: string;
  erp_envio_automatico: boolean;
  erp_envio_intervalo_min: number;
  erp_envio_horarios: string[];
  erp_status_pos_envio: string;
};

type Stored = {
  [Key in Exclude<keyof ErpSendSettings, 'erp_envio_horarios'>]?: ErpSendSettings[Key] | null;
} & { erp_envio_horarios?: unknown };

/**
 * An interval of 0 is kept, because ?? replaces null and undefined only; the status uses ||, so an
 * empty string becomes 'sent_to_erp' as well.
 */
export const sendSettingsOf = (stored: Stored, token: string | null): ErpSendSettings => ({
  erp_api_url: stored.erp_api_url ?? '',
  erp_api_token: token ?? '',
  erp_envio_automatico: stored.erp_envio_automatico ?? false,
  erp_envio_intervalo_min: stored.erp_envio_intervalo_min ?? 30,
  erp_envio_horarios: Array.isArray(stored.erp_envio_horarios) ? stored.erp_envio_horarios.map(String) : [],
  erp_status_pos_envio: stored.erp_status_pos_envio || 'sent_to_erp',
});

/**
 * The hour needs two digits: '09:30' and '23:59' pass, '9:30' and '24:00' do not.
 */
export const isTimeOfDay = (text: string) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text);

export const exportStatusLabels: Readonly<Record<string, string>> = {
  approved: 'Aprovado',
  pending: 'Pendente',
  sent_to_erp: 'Enviado ERP',
};

/** Indented for reading; what is no JSON stays as it is. */
export function prettyJson(text: string | null | undefined): string {
  if (!text) return '';
  const value = parseJsonLeniently<unknown>(text);
  return value === null ? text : JSON.stringify(value, null, 2);
}
