/*
 * Shows what is known about one customer in titled blocks: company, address, contact and money,
 * followed by recommended actions, the mix analysis and the dates. The blocks take label and value
 * pairs and leave out those without a value, so the caller can list every field without testing
 * each. Contact fills its block with links and buttons instead, and booking a visit goes through
 * the shared customer desk.
 */
import { Button } from '@mantine/core';
import {
  IconBrandWhatsapp,
  IconBuilding,
  IconCalendarPlus,
  IconCoin,
  IconMail,
  IconMapPin,
  IconNavigation,
  IconPhone,
  type TablerIcon,
} from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { ClientMixAnalysisCard } from '@/mix/components/ClientMixAnalysisCard';
import { formatDate } from '@/shared/dates';
import { positionOf } from '@/shared/geo';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import { type Cliente, formatCidadeUf, whatsAppNumber } from '../rules/customer';
import { ClienteAcoesRecomendadas } from './ClienteAcoesRecomendadas';
import styles from './ClienteDetails.module.css';
import { useCustomerDesk } from './CustomerDialogs';

/**
 * An empty value means the line is not drawn. Amounts come in already formatted, so a zero still
 * counts as a value.
 */
type Fact = [label: string, value: ReactNode];

type BlockProps = { title: string; icon: TablerIcon; facts?: Fact[]; children?: ReactNode };

/**
 * The list is drawn when at least one fact has a value, so a block without any has no empty list
 * under its title. Labels serve as keys and must differ within a block.
 */
const Block = ({ title, icon: Icon, facts = [], children }: BlockProps) => (
  <section className={styles.block}>
    <h3>
      <Icon size={18} aria-hidden /> {title}
    </h3>
    {facts.some(([, value]) => value) && (
      <dl>
        {facts.map(
          ([label, value]) =>
            value && (
              <div key={label}>
                <dt>{label}:</dt>
                <dd>{value}</dd>
              </div>
            ),
        )}
      </dl>
    )}
    {children}
  </section>
);

/** What a card shows when it is opened. */
export function ClienteDetails({ cliente, hasActions }: { cliente: Cliente; hasActions: boolean }) {
  // No limit counts as 0. The free credit is then left out, as it is while the debt is unknown.
  // With a limit of 1000 and a debt of 300 it reads 700.
  const limit = cliente.limite_credito ?? 0;
  // Null and undefined both give 0 here, but they mean different things below: null is a known
  // debt of nothing, undefined is a debt not known.
  const balance = cliente.saldo_devedor ?? 0;
  // Rows kept on the device carry no debt: "R$ 0,00" would be a promise.
  const isDebtKnown = cliente.saldo_devedor !== undefined;
  const { endereco, numero } = cliente;
  // A street number shows just together with its street, since the number alone would say little.
  // The actions are mounted only when the card says there are some, which saves their query for
  // the other customers. The mix analysis needs a customer type and is left out without one.
  return (
    <div className={styles.details}>
      <div className={styles.blocks}>
        <Block
          title="Dados da Empresa"
          icon={IconBuilding}
          facts={[
            ['Razão Social', cliente.razao_social],
            ['Nome Fantasia', cliente.nome_fantasia],
            ['CNPJ/CPF', cliente.cnpj_cpf],
            ['Inscrição Estadual', cliente.inscricao_estadual],
          ]}
        />
        <Block
          title="Endereço Completo"
          icon={IconMapPin}
          facts={[
            ['Logradouro', endereco && joinFilled([endereco, numero], ', ')],
            ['Complemento', cliente.complemento],
            ['Bairro', cliente.bairro],
            ['Cidade/UF', formatCidadeUf(cliente, ' - ')],
            ['CEP', cliente.cep],
          ]}
        />
        <Contact cliente={cliente} />
        <Block
          title="Financeiro"
          icon={IconCoin}
          facts={[
            ['Limite de Crédito', formatMoney(limit)],
            [
              'Saldo Devedor',
              isDebtKnown ? (
                <span key="saldo" className={balance > 0 ? styles.owed : styles.free}>
                  {formatMoney(balance)}
                </span>
              ) : (
                'disponível com conexão'
              ),
            ],
            [
              'Crédito Disponível',
              isDebtKnown && limit > 0 && (
                <span key="livre" className={styles.free}>
                  {formatMoney(limit - balance)}
                </span>
              ),
            ],
          ]}
        />
      </div>
      {hasActions && <ClienteAcoesRecomendadas clienteId={cliente.id} />}
      {cliente.tipo_cliente_id && (
        <ClientMixAnalysisCard clienteId={cliente.id} tipoClienteId={cliente.tipo_cliente_id} />
      )}
      <footer className={styles.dates}>
        <span>Cadastrado em: {formatDate(cliente.created_at) || '—'}</span>
        <span>Atualizado em: {formatDate(cliente.updated_at) || '—'}</span>
      </footer>
    </div>
  );
}

/**
 * For links that leave the app. The page they open gets no handle on this window and is not told
 * where the visitor came from. Phone and mail links go without it, as they open no page.
 */
const newWindow = { target: '_blank', rel: 'noopener noreferrer' };

function Contact({ cliente }: { cliente: Cliente }) {
  const { telefone, email } = cliente;
  // Without a usable position the whole navigation row is left out, so neither map link can be
  // built from missing coordinates.
  const position = positionOf(cliente);
  const { openDialog } = useCustomerDesk();
  // Shared by the buttons that are really links. The const assertion keeps 'a' as a literal type,
  // which Mantine's Button needs to accept an href.
  const link = { component: 'a', variant: 'default', size: 'sm' } as const;
  // One phone number feeds two links: the call uses it as stored, and WhatsApp gets it through
  // whatsAppNumber. The note about no contact needs both phone and mail to be missing, while the
  // button for a visit is there in either case.
  return (
    <Block title="Contato" icon={IconPhone}>
      <div className={styles.links}>
        {telefone && (
          <Button {...link} href={`tel:${telefone}`} leftSection={<IconPhone size={17} aria-hidden />}>
            {telefone}
          </Button>
        )}
        {telefone && (
          <Button
            {...link}
            {...newWindow}
            href={`https://wa.me/${whatsAppNumber(telefone)}`}
            title="Abrir WhatsApp"
            leftSection={<IconBrandWhatsapp size={18} color="var(--success)" aria-hidden />}
          >
            WhatsApp
          </Button>
        )}
        {email && (
          <Button
            {...link}
            href={`mailto:${email}`}
            leftSection={<IconMail size={17} aria-hidden />}
            className={styles.mail}
          >
            {email}
          </Button>
        )}
        {!telefone && !email && <p>Nenhum contato cadastrado</p>}
        <Button
          variant="default"
          size="sm"
          leftSection={<IconCalendarPlus size={17} aria-hidden />}
          onClick={() => openDialog('visit', cliente)}
        >
          Agendar visita
        </Button>
      </div>
      {position && (
        <div className={styles.links}>
          <span className={styles.linksLabel}>Navegação GPS:</span>
          <Button
            {...link}
            {...newWindow}
            href={`https://waze.com/ul?ll=${position.latitude},${position.longitude}&navigate=yes`}
            leftSection={<IconNavigation size={17} aria-hidden />}
          >
            Waze
          </Button>
          <Button
            {...link}
            {...newWindow}
            href={`https://www.google.com/maps/dir/?api=1&destination=${position.latitude},${position.longitude}`}
            leftSection={<IconMapPin size={17} aria-hidden />}
          >
            Google Maps
          </Button>
        </div>
      )}
    </Block>
  );
}
