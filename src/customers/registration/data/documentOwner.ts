import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { digitsOf, formatCnpj, formatCpfOrCnpj, isValidCpfOrCnpj } from '@/shared/documents';
import { joinFilled } from '@/shared/text';

type Owner = { id: string; codigo: string | null; razao_social: string | null; cnpj_cpf: string | null };

/** Forms write the points and dashes, in a person's number those of a company; imports often leave them out. */
const fetchOwners = async (digits: string): Promise<Owner[]> =>
  dataOrThrow(
    await supabase
      .from('clientes')
      .select('id, codigo, razao_social, cnpj_cpf')
      .in('cnpj_cpf', [digits, formatCpfOrCnpj(digits), formatCnpj(digits)])
      .order('id')
      .limit(2),
  );

const readSavedOwners = async (digits: string) =>
  (await readCatalogTable<Owner>('clientes')).filter(({ cnpj_cpf }) => digitsOf(cnpj_cpf) === digits);

/** Another customer with the same document, as code and name; null as long as none is known. */
export function useDocumentOwner(document: string, ownId: string | undefined): string | null {
  const digits = digitsOf(document);
  const { data } = useQuery({
    queryKey: ['clientes', 'documento', digits],
    reads: ['clientes'],
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchOwners(digits),
        () => readSavedOwners(digits),
      ),
    enabled: isValidCpfOrCnpj(digits),
  });
  const other = data?.find(({ id }) => id !== ownId);
  return other ? joinFilled([other.codigo, other.razao_social], ' - ') : null;
}
