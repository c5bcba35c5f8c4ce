export type RfmCustomer = {
  cliente_id: string;
  nome: string;
  /** From 1 to 5, as the other two. */
  r_score: number;
  f_score: number;
  m_score: number;
  rfm_score: string | number;
  /** Days since the last purchase. */
  recency: number;
  frequency: number;
  monetary: number;
  segment: string;
};

export type RfmPayload = { customers: RfmCustomer[]; summary: { totalCustomers: number } };

type Scores = Pick<RfmCustomer, 'r_score' | 'f_score' | 'm_score'>;

/** Each with its colours in the grid, light enough or dark enough for the letter on them. */
export const rfmSegments = [
  { id: 'A', name: 'Campeões', fill: '#cbd5e1', text: '#1e293b' },
  { id: 'B', name: 'Leais', fill: '#2563eb', text: '#ffffff' },
  { id: 'C', name: 'Potencial Leal', fill: '#60a5fa', text: '#1e293b' },
  { id: 'D', name: 'Clientes Novos', fill: '#1e3a5f', text: '#ffffff' },
  { id: 'E', name: 'Promissores', fill: '#fca5a5', text: '#1e293b' },
  { id: 'F', name: 'Precisam Atenção', fill: '#d1d5db', text: '#1e293b' },
  { id: 'G', name: 'Quase Dormindo', fill: '#fca5a5', text: '#1e293b' },
  { id: 'H', name: 'Não Posso Perder', fill: '#1e3a5f', text: '#ffffff' },
  { id: 'I', name: 'Em Risco', fill: '#fb923c', text: '#1e293b' },
  { id: 'J', name: 'Hibernando', fill: '#ffffff', text: '#1e293b' },
  { id: 'K', name: 'Perdidos', fill: '#f87171', text: '#1e293b' },
] as const;

export type RfmSegment = (typeof rfmSegments)[number];

export const RFM_SCORES = [1, 2, 3, 4, 5] as const;

/** A row for each recency from 1 to 5; in it a letter for each score of frequency and value. */
const LETTERS = ['KKGED', 'KJGCC', 'IIFCC', 'IIBBB', 'HHBBA'];

const segmentAt = (recency: number, worth: number) =>
  rfmSegments.find(({ id }) => id === LETTERS[recency - 1]?.[worth - 1]);

const worthOf = ({ f_score, m_score }: Scores) => Math.round((f_score + m_score) / 2);

/** Where customers stand by their scores; one whose scores lie outside the grid stands nowhere. */
export function rfmGrid<Customer extends Scores>(customers: readonly Customer[]) {
  const members = new Map<RfmSegment, Customer[]>(rfmSegments.map((segment) => [segment, []]));
  const counts = new Map<string, number>();
  for (const customer of customers) {
    const worth = worthOf(customer);
    const segment = segmentAt(customer.r_score, worth);
    if (!segment) continue;
    members.get(segment)!.push(customer);
    const place = `${customer.r_score}-${worth}`;
    counts.set(place, (counts.get(place) ?? 0) + 1);
  }
  return {
    cell: (recency: number, worth: number) => ({
      segment: segmentAt(recency, worth)!,
      count: counts.get(`${recency}-${worth}`) ?? 0,
    }),
    membersOf: (segment: RfmSegment) => members.get(segment)!,
  };
}

const HEALTHY = ['Campeões', 'Leais', 'Potencial Leal'];
const AT_RISK = ['Quase Dormindo', 'Em Risco', 'Hibernando', 'Perdidos'];

const shareIn = (names: readonly string[], customers: readonly RfmCustomer[]) =>
  (customers.filter(({ segment }) => names.includes(segment)).length / customers.length) * 100;

export const rfmShares = (customers: readonly RfmCustomer[]) => ({
  healthy: shareIn(HEALTHY, customers),
  atRisk: shareIn(AT_RISK, customers),
});
