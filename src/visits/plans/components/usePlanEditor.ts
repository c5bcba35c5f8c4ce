import { useMemo, useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { type DayKey, todayKey } from '@/shared/dates';
import { positionOf } from '@/shared/geo';
import { newId, type VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { type DiaRoteiro, diasRoteiro } from '@/visits/rules/schedule';
import { useVendedorClientes } from '../data/portfolios';
import { type RoteiroComItens, useSaveRoteiro } from '../data/roteiros';
import type { ClienteRoteiro } from '../rules/plan';
import {
  changedSelections,
  daysByCliente,
  itemsToSave,
  removeDays,
  type SelecaoDiasCliente,
  selectionsOfClientes,
  selectionsOfItems,
  serviceDaysToSave,
  setOneDay,
  toggleDays,
} from '../rules/selections';

const NOBODY: readonly ClienteRoteiro[] = [];

const seenPlanOf = ({ nome, data_inicio, vendedor_id, itens }: RoteiroComItens) =>
  vendedor_id && { nome, data_inicio, vendedor_id, itens: itemsToSave(selectionsOfItems(itens)) };

type PlanMetrics = { distanciaKm: number; tempoMinutos: number };

/** The plan while it is being edited. Nothing of it is written before it is saved. */
export function usePlanEditor(roteiro: RoteiroComItens | null) {
  const [id] = useState(() => roteiro?.id ?? newId());
  const [nome, setNome] = useState(roteiro?.nome ?? '');
  const [vendedorId, setVendedorId] = useState<VendedorId | null>(roteiro?.vendedor_id ?? null);
  const [dataInicio, setDataInicio] = useState<DayKey | null>(roteiro ? roteiro.data_inicio : todayKey());
  /** Null until somebody ticks: the plan then follows the customers' own service days. */
  const [ticked, setTicked] = useState<readonly SelecaoDiasCliente[] | null>(() =>
    roteiro ? selectionsOfItems(roteiro.itens) : null,
  );
  const [seen] = useState(() => roteiro && seenPlanOf(roteiro));
  const [metrics, setMetrics] = useState<PlanMetrics | null>(null);
  const [isChanged, setIsChanged] = useState(false);
  const save = useSaveRoteiro();

  const vendedores = useAllVendedores();
  const vendedor = vendedores.data?.find((one) => one.id === vendedorId) ?? null;
  const latitude = vendedor?.base_latitude ?? null;
  const longitude = vendedor?.base_longitude ?? null;
  // The same object while it is the same place: the map orders every route anew for another one.
  const base = useMemo(() => positionOf({ latitude, longitude }), [latitude, longitude]);
  const portfolio = useVendedorClientes(vendedorId);
  const clientes = portfolio.data ?? NOBODY;
  const clientesById = useMemo(() => new Map(clientes.map((cliente) => [cliente.id, cliente])), [clientes]);
  const selections = useMemo(() => ticked ?? selectionsOfClientes(clientes), [ticked, clientes]);
  const daysOf = useMemo(() => daysByCliente(selections), [selections]);

  const changing =
    <Value>(set: (value: Value) => void) =>
    (value: Value) => {
      set(value);
      setIsChanged(true);
    };
  const changeSelections = changing<readonly SelecaoDiasCliente[]>(setTicked);
  /** Distance and time belong to the stops for which they were worked out. */
  function setSelections(next: readonly SelecaoDiasCliente[]) {
    changeSelections(next);
    setMetrics(null);
  }

  function chooseVendedor(next: VendedorId | null) {
    if (next === vendedorId) return;
    setVendedorId(next);
    // One salesperson's customers must never enter the plan of another.
    setTicked(null);
    setMetrics(null);
    setIsChanged(true);
  }

  /** Answers whether the plan was saved. */
  async function saveRoteiro(): Promise<boolean> {
    if (!vendedorId || !dataInicio) {
      notice.error('Selecione um vendedor e data');
      return false;
    }
    const itens = itemsToSave(selections);
    if (itens.length === 0) {
      notice.error('Selecione pelo menos um cliente com dia de atendimento');
      return false;
    }
    try {
      await save.mutateAsync({
        roteiro: {
          id,
          nome: nome.trim() || `Roteiro ${vendedor?.nome ?? 'Vendedor'}`,
          vendedor_id: vendedorId,
          data_inicio: dataInicio,
          distancia_total_km: metrics?.distanciaKm ?? null,
          tempo_estimado_minutos: metrics?.tempoMinutos ?? null,
        },
        itens,
        // Whoever's days were not touched in a stored plan keeps what else was decided about him.
        dias: serviceDaysToSave(seen ? changedSelections(seen.itens, selections) : selections, clientes),
        ...(seen && { seen }),
      });
      return true;
    } catch {
      // The notice has told it, and the editor keeps everything for another try.
      return false;
    }
  }

  return {
    isNew: roteiro === null,
    isChanged,
    nome,
    setNome: changing(setNome),
    dataInicio,
    setDataInicio: changing(setDataInicio),
    vendedores,
    vendedor,
    vendedorId,
    chooseVendedor,
    base,
    portfolio,
    clientes,
    clientesById,
    selections,
    setSelections,
    daysOf,
    setMetrics: changing<PlanMetrics | null>(setMetrics),
    toggleDays: (clienteId: string, days: readonly DiaRoteiro[]) =>
      setSelections(toggleDays(selections, clienteId, days)),
    setOneDay: (clienteIds: readonly string[], day: DiaRoteiro) => {
      setSelections(setOneDay(selections, clienteIds, day));
      const { label } = diasRoteiro.find(({ value }) => value === day)!;
      notice.success(`${clienteIds.length} clientes movidos para ${label}`);
    },
    removeDays: (clienteIds: readonly string[]) => {
      setSelections(removeDays(selections, clienteIds));
      notice.success(`Dias removidos de ${clienteIds.length} clientes`);
    },
    isSaving: save.isPending,
    /** Without the customers their service days would not follow. */
    canSave: portfolio.data !== undefined && [...daysOf.values()].some((dias) => dias.length > 0),
    saveRoteiro,
  };
}

export type PlanEditor = ReturnType<typeof usePlanEditor>;
