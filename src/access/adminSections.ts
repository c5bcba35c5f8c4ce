/*
 * Describes the administration sections that the access subject contributes, as plain data: texts,
 * an icon and the component to show.
 */
import { IconSitemap, IconUserQuestion, IconUsers } from '@tabler/icons-react';
import type { AdminSections } from '@/kit/page/adminSection';
import { EstruturaComercialSection } from './hierarchy/components/EstruturaComercialSection';
import { SolicitacoesB2BSection } from './requests/components/SolicitacoesB2BSection';
import { UsuariosSection } from './users/components/UsuariosSection';

/**
 * satisfies checks the shape but keeps the exact keys in the type, so a mistyped property fails to
 * compile. Only the B2B requests name a modulo.
 */
export const accessSections = {
  usuarios: {
    label: 'Usuários',
    subtitle: 'Gerencie usuários do sistema',
    icon: IconUsers,
    content: UsuariosSection,
  },
  'estrutura-comercial': {
    label: 'Estrutura Comercial',
    subtitle: 'Gerencie a hierarquia comercial da equipe de vendas',
    icon: IconSitemap,
    content: EstruturaComercialSection,
  },
  'solicitacoes-b2b': {
    label: 'Solicitações B2B',
    subtitle: 'Aprove ou rejeite solicitações de acesso B2B',
    icon: IconUserQuestion,
    modulo: 'b2b',
    content: SolicitacoesB2BSection,
  },
} satisfies AdminSections;
