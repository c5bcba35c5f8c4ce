// Written by `npm run types` from the tables in local-backend/schema. Changes belong there.
import type { LoginId, VendedorId } from '@/shared/ids';

export type Json = string | number | boolean | null | { [key: string]: Json | undefined } | Json[];

export type Database = {
  __InternalSupabase: { PostgrestVersion: '13' };
  public: {
    Tables: {
      agenda_supervisor: {
        Row: {
          assinatura_url: string | null;
          cliente_id: string | null;
          concluido_em: string | null;
          created_at: string;
          data_programada: string;
          hora_fim: string | null;
          hora_inicio: string | null;
          id: string;
          iniciado_em: string | null;
          latitude: number | null;
          longitude: number | null;
          observacoes: string | null;
          observacoes_conclusao: string | null;
          status: string;
          supervisor_id: VendedorId;
          tenant_id: string;
          tipo_compromisso_id: string;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          assinatura_url?: string | null;
          cliente_id?: string | null;
          concluido_em?: string | null;
          created_at?: string;
          data_programada: string;
          hora_fim?: string | null;
          hora_inicio?: string | null;
          id?: string;
          iniciado_em?: string | null;
          latitude?: number | null;
          longitude?: number | null;
          observacoes?: string | null;
          observacoes_conclusao?: string | null;
          status?: string;
          supervisor_id: VendedorId;
          tenant_id?: string;
          tipo_compromisso_id: string;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          assinatura_url?: string | null;
          cliente_id?: string | null;
          concluido_em?: string | null;
          created_at?: string;
          data_programada?: string;
          hora_fim?: string | null;
          hora_inicio?: string | null;
          id?: string;
          iniciado_em?: string | null;
          latitude?: number | null;
          longitude?: number | null;
          observacoes?: string | null;
          observacoes_conclusao?: string | null;
          status?: string;
          supervisor_id?: VendedorId;
          tenant_id?: string;
          tipo_compromisso_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'agenda_supervisor_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'agenda_supervisor_supervisor_id_fkey';
            columns: ['supervisor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'agenda_supervisor_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'agenda_supervisor_tipo_compromisso_id_fkey';
            columns: ['tipo_compromisso_id'];
            isOneToOne: false;
            referencedRelation: 'tipos_compromisso';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'agenda_supervisor_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      analytics_snapshot: {
        Row: {
          computed_at: string;
          id: string;
          kind: string;
          payload: Json;
          tenant_id: string;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          computed_at?: string;
          id?: string;
          kind: string;
          payload: Json;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          computed_at?: string;
          id?: string;
          kind?: string;
          payload?: Json;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'analytics_snapshot_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'analytics_snapshot_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      api_access_logs: {
        Row: {
          api_key_id: string | null;
          created_at: string;
          endpoint: string;
          id: string;
          response_time_ms: number | null;
          status_code: number;
          tenant_id: string;
        };
        Insert: {
          api_key_id?: string | null;
          created_at?: string;
          endpoint: string;
          id?: string;
          response_time_ms?: number | null;
          status_code: number;
          tenant_id?: string;
        };
        Update: {
          api_key_id?: string | null;
          created_at?: string;
          endpoint?: string;
          id?: string;
          response_time_ms?: number | null;
          status_code?: number;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'api_access_logs_api_key_id_fkey';
            columns: ['api_key_id'];
            isOneToOne: false;
            referencedRelation: 'api_keys';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'api_access_logs_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      api_data_sources: {
        Row: {
          ativo: boolean;
          auth_config: Json;
          auth_type: string;
          body_template: string | null;
          created_at: string;
          created_by: string | null;
          field_mappings: Json;
          headers: Json;
          id: string;
          last_sync_at: string | null;
          last_sync_records: number | null;
          last_sync_status: string | null;
          method: string;
          nome: string;
          on_missing_lookup: string;
          post_import_sql: string | null;
          response_path: string | null;
          schedule_days_of_week: number[];
          schedule_enabled: boolean;
          schedule_frequency: string;
          schedule_interval_minutes: number;
          schedule_next_run_at: string | null;
          schedule_time: string;
          soft_delete_enabled: boolean;
          target_table: string | null;
          tenant_id: string;
          truncate_before_insert: boolean;
          updated_at: string;
          upsert_key: string | null;
          url: string;
        };
        Insert: {
          ativo?: boolean;
          auth_config?: Json;
          auth_type?: string;
          body_template?: string | null;
          created_at?: string;
          created_by?: string | null;
          field_mappings?: Json;
          headers?: Json;
          id?: string;
          last_sync_at?: string | null;
          last_sync_records?: number | null;
          last_sync_status?: string | null;
          method?: string;
          nome: string;
          on_missing_lookup?: string;
          post_import_sql?: string | null;
          response_path?: string | null;
          schedule_days_of_week?: number[];
          schedule_enabled?: boolean;
          schedule_frequency?: string;
          schedule_interval_minutes?: number;
          schedule_next_run_at?: string | null;
          schedule_time?: string;
          soft_delete_enabled?: boolean;
          target_table?: string | null;
          tenant_id?: string;
          truncate_before_insert?: boolean;
          updated_at?: string;
          upsert_key?: string | null;
          url: string;
        };
        Update: {
          ativo?: boolean;
          auth_config?: Json;
          auth_type?: string;
          body_template?: string | null;
          created_at?: string;
          created_by?: string | null;
          field_mappings?: Json;
          headers?: Json;
          id?: string;
          last_sync_at?: string | null;
          last_sync_records?: number | null;
          last_sync_status?: string | null;
          method?: string;
          nome?: string;
          on_missing_lookup?: string;
          post_import_sql?: string | null;
          response_path?: string | null;
          schedule_days_of_week?: number[];
          schedule_enabled?: boolean;
          schedule_frequency?: string;
          schedule_interval_minutes?: number;
          schedule_next_run_at?: string | null;
          schedule_time?: string;
          soft_delete_enabled?: boolean;
          target_table?: string | null;
          tenant_id?: string;
          truncate_before_insert?: boolean;
          updated_at?: string;
          upsert_key?: string | null;
          url?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'api_data_sources_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      api_keys: {
        Row: {
          created_at: string;
          created_by: string | null;
          expires_at: string | null;
          id: string;
          is_active: boolean;
          key_hash: string;
          key_prefix: string;
          last_used_at: string | null;
          name: string;
          permissions: string[];
          rate_limit: number;
          tenant_id: string;
          updated_at: string;
        };
        Insert: {
          created_at?: string;
          created_by?: string | null;
          expires_at?: string | null;
          id?: string;
          is_active?: boolean;
          key_hash: string;
          key_prefix: string;
          last_used_at?: string | null;
          name: string;
          permissions?: string[];
          rate_limit?: number;
          tenant_id?: string;
          updated_at?: string;
        };
        Update: {
          created_at?: string;
          created_by?: string | null;
          expires_at?: string | null;
          id?: string;
          is_active?: boolean;
          key_hash?: string;
          key_prefix?: string;
          last_used_at?: string | null;
          name?: string;
          permissions?: string[];
          rate_limit?: number;
          tenant_id?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'api_keys_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      bi_dashboard_parameters: {
        Row: {
          created_at: string;
          dashboard_id: string;
          default_value: string | null;
          id: string;
          label: string;
          name: string;
          options: Json | null;
          order_index: number;
          required: boolean;
          type: string;
        };
        Insert: {
          created_at?: string;
          dashboard_id: string;
          default_value?: string | null;
          id?: string;
          label: string;
          name: string;
          options?: Json | null;
          order_index?: number;
          required?: boolean;
          type: string;
        };
        Update: {
          created_at?: string;
          dashboard_id?: string;
          default_value?: string | null;
          id?: string;
          label?: string;
          name?: string;
          options?: Json | null;
          order_index?: number;
          required?: boolean;
          type?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'bi_dashboard_parameters_dashboard_id_fkey';
            columns: ['dashboard_id'];
            isOneToOne: false;
            referencedRelation: 'bi_dashboards';
            referencedColumns: ['id'];
          },
        ];
      };
      bi_dashboards: {
        Row: {
          allowed_cargos: string[];
          allowed_user_ids: string[];
          created_at: string;
          description: string | null;
          id: string;
          is_public: boolean;
          layout: Json;
          name: string;
          tenant_id: string;
          updated_at: string;
          user_id: string;
        };
        Insert: {
          allowed_cargos?: string[];
          allowed_user_ids?: string[];
          created_at?: string;
          description?: string | null;
          id?: string;
          is_public?: boolean;
          layout?: Json;
          name: string;
          tenant_id?: string;
          updated_at?: string;
          user_id?: string;
        };
        Update: {
          allowed_cargos?: string[];
          allowed_user_ids?: string[];
          created_at?: string;
          description?: string | null;
          id?: string;
          is_public?: boolean;
          layout?: Json;
          name?: string;
          tenant_id?: string;
          updated_at?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'bi_dashboards_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      bi_saved_queries: {
        Row: {
          chart_config: Json | null;
          created_at: string;
          description: string | null;
          id: string;
          is_public: boolean;
          name: string;
          sql: string;
          tenant_id: string;
          updated_at: string;
          user_id: string;
        };
        Insert: {
          chart_config?: Json | null;
          created_at?: string;
          description?: string | null;
          id?: string;
          is_public?: boolean;
          name: string;
          sql: string;
          tenant_id?: string;
          updated_at?: string;
          user_id?: string;
        };
        Update: {
          chart_config?: Json | null;
          created_at?: string;
          description?: string | null;
          id?: string;
          is_public?: boolean;
          name?: string;
          sql?: string;
          tenant_id?: string;
          updated_at?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'bi_saved_queries_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      bi_widgets: {
        Row: {
          chart_config: Json;
          created_at: string;
          custom_sql: string | null;
          dashboard_id: string;
          id: string;
          name: string;
          parameters: Json;
          position: Json;
          query_id: string | null;
          refresh_interval: number | null;
          type: string;
        };
        Insert: {
          chart_config?: Json;
          created_at?: string;
          custom_sql?: string | null;
          dashboard_id: string;
          id?: string;
          name: string;
          parameters?: Json;
          position?: Json;
          query_id?: string | null;
          refresh_interval?: number | null;
          type: string;
        };
        Update: {
          chart_config?: Json;
          created_at?: string;
          custom_sql?: string | null;
          dashboard_id?: string;
          id?: string;
          name?: string;
          parameters?: Json;
          position?: Json;
          query_id?: string | null;
          refresh_interval?: number | null;
          type?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'bi_widgets_dashboard_id_fkey';
            columns: ['dashboard_id'];
            isOneToOne: false;
            referencedRelation: 'bi_dashboards';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'bi_widgets_query_id_fkey';
            columns: ['query_id'];
            isOneToOne: false;
            referencedRelation: 'bi_saved_queries';
            referencedColumns: ['id'];
          },
        ];
      };
      boletos: {
        Row: {
          cliente_codigo: string | null;
          cliente_id: string;
          created_at: string;
          data_emissao: string | null;
          data_pagamento: string | null;
          data_vencimento: string;
          id: string;
          numero_boleto: string;
          observacoes: string | null;
          parcela: number | null;
          pedido_id: string | null;
          status: string;
          tenant_id: string;
          total_parcelas: number | null;
          valor: number;
          valor_saldo: number | null;
        };
        Insert: {
          cliente_codigo?: string | null;
          cliente_id: string;
          created_at?: string;
          data_emissao?: string | null;
          data_pagamento?: string | null;
          data_vencimento: string;
          id?: string;
          numero_boleto: string;
          observacoes?: string | null;
          parcela?: number | null;
          pedido_id?: string | null;
          status?: string;
          tenant_id?: string;
          total_parcelas?: number | null;
          valor: number;
          valor_saldo?: number | null;
        };
        Update: {
          cliente_codigo?: string | null;
          cliente_id?: string;
          created_at?: string;
          data_emissao?: string | null;
          data_pagamento?: string | null;
          data_vencimento?: string;
          id?: string;
          numero_boleto?: string;
          observacoes?: string | null;
          parcela?: number | null;
          pedido_id?: string | null;
          status?: string;
          tenant_id?: string;
          total_parcelas?: number | null;
          valor?: number;
          valor_saldo?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'boletos_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'boletos_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'boletos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      campanhas_comerciais: {
        Row: {
          ativo: boolean;
          bloqueia_campanhas_ids: number[] | null;
          cd_produto_compra: string | null;
          cd_produto_ganha: string | null;
          cd_produto_minimo: string | null;
          cd_produtos_minimos: string | null;
          cd_vendedores: string | null;
          created_at: string;
          dt_fim: string | null;
          dt_inicio: string | null;
          grupo_exclusivo: string | null;
          id: number;
          id_cliente_novo: boolean;
          id_opcao_qtd: number | null;
          nr_produtos_minimo: number | null;
          operacao: string | null;
          prioridade: number | null;
          qt_limite: number | null;
          qt_max_item: number | null;
          qt_maxima: number | null;
          qt_minima: number | null;
          qt_produto_compra: number | null;
          qt_produto_ganha: number | null;
          qt_produto_minimo: number | null;
          sg_uf: string | null;
          tenant_id: string;
          unico_por_cliente: boolean;
          vl_minimo_pedido: number | null;
          vl_produto_ganha: number | null;
        };
        Insert: {
          ativo?: boolean;
          bloqueia_campanhas_ids?: number[] | null;
          cd_produto_compra?: string | null;
          cd_produto_ganha?: string | null;
          cd_produto_minimo?: string | null;
          cd_produtos_minimos?: string | null;
          cd_vendedores?: string | null;
          created_at?: string;
          dt_fim?: string | null;
          dt_inicio?: string | null;
          grupo_exclusivo?: string | null;
          id?: number;
          id_cliente_novo?: boolean;
          id_opcao_qtd?: number | null;
          nr_produtos_minimo?: number | null;
          operacao?: string | null;
          prioridade?: number | null;
          qt_limite?: number | null;
          qt_max_item?: number | null;
          qt_maxima?: number | null;
          qt_minima?: number | null;
          qt_produto_compra?: number | null;
          qt_produto_ganha?: number | null;
          qt_produto_minimo?: number | null;
          sg_uf?: string | null;
          tenant_id?: string;
          unico_por_cliente?: boolean;
          vl_minimo_pedido?: number | null;
          vl_produto_ganha?: number | null;
        };
        Update: {
          ativo?: boolean;
          bloqueia_campanhas_ids?: number[] | null;
          cd_produto_compra?: string | null;
          cd_produto_ganha?: string | null;
          cd_produto_minimo?: string | null;
          cd_produtos_minimos?: string | null;
          cd_vendedores?: string | null;
          created_at?: string;
          dt_fim?: string | null;
          dt_inicio?: string | null;
          grupo_exclusivo?: string | null;
          id?: number;
          id_cliente_novo?: boolean;
          id_opcao_qtd?: number | null;
          nr_produtos_minimo?: number | null;
          operacao?: string | null;
          prioridade?: number | null;
          qt_limite?: number | null;
          qt_max_item?: number | null;
          qt_maxima?: number | null;
          qt_minima?: number | null;
          qt_produto_compra?: number | null;
          qt_produto_ganha?: number | null;
          qt_produto_minimo?: number | null;
          sg_uf?: string | null;
          tenant_id?: string;
          unico_por_cliente?: boolean;
          vl_minimo_pedido?: number | null;
          vl_produto_ganha?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'campanhas_comerciais_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      chamados_anexos: {
        Row: {
          chamado_id: string;
          created_at: string;
          id: string;
          nome: string | null;
          url: string | null;
          usuario_id: string | null;
        };
        Insert: {
          chamado_id: string;
          created_at?: string;
          id?: string;
          nome?: string | null;
          url?: string | null;
          usuario_id?: string | null;
        };
        Update: {
          chamado_id?: string;
          created_at?: string;
          id?: string;
          nome?: string | null;
          url?: string | null;
          usuario_id?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'chamados_anexos_chamado_id_fkey';
            columns: ['chamado_id'];
            isOneToOne: false;
            referencedRelation: 'chamados_operacionais';
            referencedColumns: ['id'];
          },
        ];
      };
      chamados_aprovacoes: {
        Row: {
          aprovador_id: string | null;
          chamado_id: string;
          created_at: string;
          data_resposta: string | null;
          id: string;
          observacao: string | null;
          resposta: string | null;
          solicitante_id: string;
          status: string;
          tipo_aprovacao: string;
          valor_referencia: number | null;
        };
        Insert: {
          aprovador_id?: string | null;
          chamado_id: string;
          created_at?: string;
          data_resposta?: string | null;
          id?: string;
          observacao?: string | null;
          resposta?: string | null;
          solicitante_id?: string;
          status?: string;
          tipo_aprovacao: string;
          valor_referencia?: number | null;
        };
        Update: {
          aprovador_id?: string | null;
          chamado_id?: string;
          created_at?: string;
          data_resposta?: string | null;
          id?: string;
          observacao?: string | null;
          resposta?: string | null;
          solicitante_id?: string;
          status?: string;
          tipo_aprovacao?: string;
          valor_referencia?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'chamados_aprovacoes_chamado_id_fkey';
            columns: ['chamado_id'];
            isOneToOne: false;
            referencedRelation: 'chamados_operacionais';
            referencedColumns: ['id'];
          },
        ];
      };
      chamados_mensagens: {
        Row: {
          chamado_id: string;
          created_at: string;
          id: string;
          mensagem: string;
          usuario_id: string;
          visibilidade: string;
        };
        Insert: {
          chamado_id: string;
          created_at?: string;
          id?: string;
          mensagem: string;
          usuario_id?: string;
          visibilidade?: string;
        };
        Update: {
          chamado_id?: string;
          created_at?: string;
          id?: string;
          mensagem?: string;
          usuario_id?: string;
          visibilidade?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'chamados_mensagens_chamado_id_fkey';
            columns: ['chamado_id'];
            isOneToOne: false;
            referencedRelation: 'chamados_operacionais';
            referencedColumns: ['id'];
          },
        ];
      };
      chamados_movimentos: {
        Row: {
          acao: string;
          chamado_id: string;
          created_at: string;
          id: string;
          setor_anterior: string | null;
          setor_novo: string | null;
          status_anterior: string | null;
          status_novo: string | null;
          usuario_id: string | null;
        };
        Insert: {
          acao: string;
          chamado_id: string;
          created_at?: string;
          id?: string;
          setor_anterior?: string | null;
          setor_novo?: string | null;
          status_anterior?: string | null;
          status_novo?: string | null;
          usuario_id?: string | null;
        };
        Update: {
          acao?: string;
          chamado_id?: string;
          created_at?: string;
          id?: string;
          setor_anterior?: string | null;
          setor_novo?: string | null;
          status_anterior?: string | null;
          status_novo?: string | null;
          usuario_id?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'chamados_movimentos_chamado_id_fkey';
            columns: ['chamado_id'];
            isOneToOne: false;
            referencedRelation: 'chamados_operacionais';
            referencedColumns: ['id'];
          },
        ];
      };
      chamados_operacionais: {
        Row: {
          cliente_id: string | null;
          created_at: string;
          data_limite: string | null;
          data_resolucao: string | null;
          descricao: string | null;
          id: string;
          numero_chamado: number;
          pedido_id: string | null;
          prioridade: string;
          responsavel_id: string | null;
          setor_destino: string;
          sla_horas: number | null;
          status: string;
          tenant_id: string;
          tipo_id: string | null;
          titulo: string;
          updated_at: string;
          usuario_solicitante_id: string;
        };
        Insert: {
          cliente_id?: string | null;
          created_at?: string;
          data_limite?: string | null;
          data_resolucao?: string | null;
          descricao?: string | null;
          id?: string;
          numero_chamado?: number;
          pedido_id?: string | null;
          prioridade?: string;
          responsavel_id?: string | null;
          setor_destino: string;
          sla_horas?: number | null;
          status?: string;
          tenant_id?: string;
          tipo_id?: string | null;
          titulo: string;
          updated_at?: string;
          usuario_solicitante_id?: string;
        };
        Update: {
          cliente_id?: string | null;
          created_at?: string;
          data_limite?: string | null;
          data_resolucao?: string | null;
          descricao?: string | null;
          id?: string;
          numero_chamado?: number;
          pedido_id?: string | null;
          prioridade?: string;
          responsavel_id?: string | null;
          setor_destino?: string;
          sla_horas?: number | null;
          status?: string;
          tenant_id?: string;
          tipo_id?: string | null;
          titulo?: string;
          updated_at?: string;
          usuario_solicitante_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'chamados_operacionais_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'chamados_operacionais_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'chamados_operacionais_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'chamados_operacionais_tipo_id_fkey';
            columns: ['tipo_id'];
            isOneToOne: false;
            referencedRelation: 'chamados_tipos';
            referencedColumns: ['id'];
          },
        ];
      };
      chamados_setor_membros: {
        Row: {
          created_at: string;
          id: string;
          pode_aprovar: boolean;
          setor: string;
          tenant_id: string;
          user_id: string;
        };
        Insert: {
          created_at?: string;
          id?: string;
          pode_aprovar?: boolean;
          setor: string;
          tenant_id?: string;
          user_id: string;
        };
        Update: {
          created_at?: string;
          id?: string;
          pode_aprovar?: boolean;
          setor?: string;
          tenant_id?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'chamados_setor_membros_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      chamados_tipos: {
        Row: {
          ativo: boolean;
          created_at: string;
          descricao: string | null;
          exige_aprovacao: boolean;
          id: string;
          nome: string;
          ordem: number | null;
          prioridade_padrao: string | null;
          setor_padrao: string | null;
          sla_horas: number | null;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          descricao?: string | null;
          exige_aprovacao?: boolean;
          id?: string;
          nome: string;
          ordem?: number | null;
          prioridade_padrao?: string | null;
          setor_padrao?: string | null;
          sla_horas?: number | null;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          descricao?: string | null;
          exige_aprovacao?: boolean;
          id?: string;
          nome?: string;
          ordem?: number | null;
          prioridade_padrao?: string | null;
          setor_padrao?: string | null;
          sla_horas?: number | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'chamados_tipos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      clientes: {
        Row: {
          ativo: boolean | null;
          bairro: string | null;
          busca: string;
          calcula_st: string | null;
          campos_custom: Json | null;
          canal: string | null;
          cep: string | null;
          cidade: string | null;
          cnpj_cpf: string | null;
          codigo: string;
          complemento: string | null;
          condicao_pagamento_id: string | null;
          created_at: string;
          dias_atendimento: string[] | null;
          email: string | null;
          endereco: string | null;
          forma_pagamento_id: string | null;
          frequencia_atendimento: string | null;
          frequencia_visita_dias: number | null;
          id: string;
          inscricao_estadual: string | null;
          latitude: number | null;
          limite_credito: number | null;
          longitude: number | null;
          nome_fantasia: string | null;
          numero: string | null;
          proxima_visita_data: string | null;
          quinzena_inicio: string | null;
          razao_social: string;
          restringir_tabela_preco: boolean | null;
          saldo_devedor: number | null;
          status: string;
          tabela_preco_id: string | null;
          telefone: string | null;
          tenant_id: string;
          tipo_cliente_id: string | null;
          uf: string | null;
          updated_at: string;
          vendedor_codigo: string | null;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          ativo?: never;
          bairro?: string | null;
          busca?: never;
          calcula_st?: string | null;
          campos_custom?: Json | null;
          canal?: string | null;
          cep?: string | null;
          cidade?: string | null;
          cnpj_cpf?: string | null;
          codigo: string;
          complemento?: string | null;
          condicao_pagamento_id?: string | null;
          created_at?: string;
          dias_atendimento?: string[] | null;
          email?: string | null;
          endereco?: string | null;
          forma_pagamento_id?: string | null;
          frequencia_atendimento?: string | null;
          frequencia_visita_dias?: number | null;
          id?: string;
          inscricao_estadual?: string | null;
          latitude?: number | null;
          limite_credito?: number | null;
          longitude?: number | null;
          nome_fantasia?: string | null;
          numero?: string | null;
          proxima_visita_data?: string | null;
          quinzena_inicio?: string | null;
          razao_social: string;
          restringir_tabela_preco?: boolean | null;
          saldo_devedor?: number | null;
          status?: string;
          tabela_preco_id?: string | null;
          telefone?: string | null;
          tenant_id?: string;
          tipo_cliente_id?: string | null;
          uf?: string | null;
          updated_at?: string;
          vendedor_codigo?: string | null;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          ativo?: never;
          bairro?: string | null;
          busca?: never;
          calcula_st?: string | null;
          campos_custom?: Json | null;
          canal?: string | null;
          cep?: string | null;
          cidade?: string | null;
          cnpj_cpf?: string | null;
          codigo?: string;
          complemento?: string | null;
          condicao_pagamento_id?: string | null;
          created_at?: string;
          dias_atendimento?: string[] | null;
          email?: string | null;
          endereco?: string | null;
          forma_pagamento_id?: string | null;
          frequencia_atendimento?: string | null;
          frequencia_visita_dias?: number | null;
          id?: string;
          inscricao_estadual?: string | null;
          latitude?: number | null;
          limite_credito?: number | null;
          longitude?: number | null;
          nome_fantasia?: string | null;
          numero?: string | null;
          proxima_visita_data?: string | null;
          quinzena_inicio?: string | null;
          razao_social?: string;
          restringir_tabela_preco?: boolean | null;
          saldo_devedor?: number | null;
          status?: string;
          tabela_preco_id?: string | null;
          telefone?: string | null;
          tenant_id?: string;
          tipo_cliente_id?: string | null;
          uf?: string | null;
          updated_at?: string;
          vendedor_codigo?: string | null;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'clientes_condicao_pagamento_id_fkey';
            columns: ['condicao_pagamento_id'];
            isOneToOne: false;
            referencedRelation: 'condicoes_pagamento';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_forma_pagamento_id_fkey';
            columns: ['forma_pagamento_id'];
            isOneToOne: false;
            referencedRelation: 'formas_pagamento';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_tabela_preco_id_fkey';
            columns: ['tabela_preco_id'];
            isOneToOne: false;
            referencedRelation: 'tabelas_preco';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_tipo_cliente_id_fkey';
            columns: ['tipo_cliente_id'];
            isOneToOne: false;
            referencedRelation: 'tipos_cliente';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      clientes_prospeccao: {
        Row: {
          aprovado_em: string | null;
          aprovado_por: string | null;
          bairro: string | null;
          cep: string | null;
          cidade: string | null;
          cnpj: string | null;
          complemento: string | null;
          contato: string | null;
          created_at: string;
          email: string | null;
          estado: string | null;
          export_erro: string | null;
          export_tentativas: number;
          exportado: boolean;
          id: string;
          inscricao_estadual: string | null;
          latitude: number | null;
          logradouro: string | null;
          longitude: number | null;
          motivo_rejeicao: string | null;
          nome: string;
          nome_fantasia: string | null;
          numero: string | null;
          observacao: string | null;
          rejeitado_em: string | null;
          rejeitado_por: string | null;
          responsavel: string | null;
          status: string;
          submetido_em: string | null;
          telefone: string | null;
          tenant_id: string;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          aprovado_em?: string | null;
          aprovado_por?: string | null;
          bairro?: string | null;
          cep?: string | null;
          cidade?: string | null;
          cnpj?: string | null;
          complemento?: string | null;
          contato?: string | null;
          created_at?: string;
          email?: string | null;
          estado?: string | null;
          export_erro?: string | null;
          export_tentativas?: number;
          exportado?: boolean;
          id?: string;
          inscricao_estadual?: string | null;
          latitude?: number | null;
          logradouro?: string | null;
          longitude?: number | null;
          motivo_rejeicao?: string | null;
          nome: string;
          nome_fantasia?: string | null;
          numero?: string | null;
          observacao?: string | null;
          rejeitado_em?: string | null;
          rejeitado_por?: string | null;
          responsavel?: string | null;
          status?: string;
          submetido_em?: string | null;
          telefone?: string | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          aprovado_em?: string | null;
          aprovado_por?: string | null;
          bairro?: string | null;
          cep?: string | null;
          cidade?: string | null;
          cnpj?: string | null;
          complemento?: string | null;
          contato?: string | null;
          created_at?: string;
          email?: string | null;
          estado?: string | null;
          export_erro?: string | null;
          export_tentativas?: number;
          exportado?: boolean;
          id?: string;
          inscricao_estadual?: string | null;
          latitude?: number | null;
          logradouro?: string | null;
          longitude?: number | null;
          motivo_rejeicao?: string | null;
          nome?: string;
          nome_fantasia?: string | null;
          numero?: string | null;
          observacao?: string | null;
          rejeitado_em?: string | null;
          rejeitado_por?: string | null;
          responsavel?: string | null;
          status?: string;
          submetido_em?: string | null;
          telefone?: string | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'clientes_prospeccao_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_prospeccao_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      clientes_usuarios: {
        Row: {
          ativo: boolean;
          cliente_id: string;
          created_at: string;
          id: string;
          tenant_id: string;
          user_id: string;
        };
        Insert: {
          ativo?: boolean;
          cliente_id: string;
          created_at?: string;
          id?: string;
          tenant_id?: string;
          user_id: string;
        };
        Update: {
          ativo?: boolean;
          cliente_id?: string;
          created_at?: string;
          id?: string;
          tenant_id?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'clientes_usuarios_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_usuarios_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      clientes_vendedores: {
        Row: {
          ativo: boolean;
          cliente_id: string;
          data_vinculo: string;
          id: string;
          tenant_id: string;
          vendedor_id: VendedorId;
        };
        Insert: {
          ativo?: boolean;
          cliente_id: string;
          data_vinculo?: string;
          id?: string;
          tenant_id?: string;
          vendedor_id: VendedorId;
        };
        Update: {
          ativo?: boolean;
          cliente_id?: string;
          data_vinculo?: string;
          id?: string;
          tenant_id?: string;
          vendedor_id?: VendedorId;
        };
        Relationships: [
          {
            foreignKeyName: 'clientes_vendedores_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_vendedores_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'clientes_vendedores_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      cluster_membership: {
        Row: {
          ativo: boolean;
          cliente_id: string;
          cluster_id: string;
          dias_desde_ultima_compra: number | null;
          frequencia_compras: number | null;
          id: string;
          rfm_score: string | null;
          tenant_id: string;
          ticket_medio: number | null;
        };
        Insert: {
          ativo?: boolean;
          cliente_id: string;
          cluster_id: string;
          dias_desde_ultima_compra?: number | null;
          frequencia_compras?: number | null;
          id?: string;
          rfm_score?: string | null;
          tenant_id?: string;
          ticket_medio?: number | null;
        };
        Update: {
          ativo?: boolean;
          cliente_id?: string;
          cluster_id?: string;
          dias_desde_ultima_compra?: number | null;
          frequencia_compras?: number | null;
          id?: string;
          rfm_score?: string | null;
          tenant_id?: string;
          ticket_medio?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'cluster_membership_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'cluster_membership_cluster_id_fkey';
            columns: ['cluster_id'];
            isOneToOne: false;
            referencedRelation: 'customer_clusters';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'cluster_membership_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      combo_visibilidade: {
        Row: {
          combo_id: string;
          escopo: string | null;
          id: string;
          modo: string;
          tenant_id: string;
          tipo: string;
          valor: string;
        };
        Insert: {
          combo_id: string;
          escopo?: string | null;
          id?: string;
          modo: string;
          tenant_id?: string;
          tipo: string;
          valor: string;
        };
        Update: {
          combo_id?: string;
          escopo?: string | null;
          id?: string;
          modo?: string;
          tenant_id?: string;
          tipo?: string;
          valor?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'combo_visibilidade_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      combos: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          data_fim: string | null;
          data_inicio: string | null;
          desconto_percentual: number | null;
          descricao: string | null;
          id: string;
          nome: string;
          permitir_desconto_b2b: boolean;
          preco_sugerido: number | null;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string | null;
          desconto_percentual?: number | null;
          descricao?: string | null;
          id?: string;
          nome: string;
          permitir_desconto_b2b?: boolean;
          preco_sugerido?: number | null;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string | null;
          desconto_percentual?: number | null;
          descricao?: string | null;
          id?: string;
          nome?: string;
          permitir_desconto_b2b?: boolean;
          preco_sugerido?: number | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'combos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      combos_grupo: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          data_fim: string | null;
          data_inicio: string | null;
          desconto_percentual: number | null;
          descricao: string | null;
          id: string;
          nome: string;
          permitir_desconto_b2b: boolean;
          quantidade_maxima_item: number | null;
          quantidade_minima: number | null;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string | null;
          desconto_percentual?: number | null;
          descricao?: string | null;
          id?: string;
          nome: string;
          permitir_desconto_b2b?: boolean;
          quantidade_maxima_item?: number | null;
          quantidade_minima?: number | null;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string | null;
          desconto_percentual?: number | null;
          descricao?: string | null;
          id?: string;
          nome?: string;
          permitir_desconto_b2b?: boolean;
          quantidade_maxima_item?: number | null;
          quantidade_minima?: number | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'combos_grupo_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      combos_grupo_produtos: {
        Row: {
          combo_grupo_id: string;
          id: string;
          operacao: string | null;
          preco_unitario: number | null;
          produto_id: string;
        };
        Insert: {
          combo_grupo_id: string;
          id?: string;
          operacao?: string | null;
          preco_unitario?: number | null;
          produto_id: string;
        };
        Update: {
          combo_grupo_id?: string;
          id?: string;
          operacao?: string | null;
          preco_unitario?: number | null;
          produto_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'combos_grupo_produtos_combo_grupo_id_fkey';
            columns: ['combo_grupo_id'];
            isOneToOne: false;
            referencedRelation: 'combos_grupo';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'combos_grupo_produtos_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
        ];
      };
      combos_itens: {
        Row: {
          combo_id: string;
          id: string;
          operacao_codigo: string | null;
          preco_unitario: number | null;
          produto_id: string;
          quantidade: number;
          unidade_id: string | null;
        };
        Insert: {
          combo_id: string;
          id?: string;
          operacao_codigo?: string | null;
          preco_unitario?: number | null;
          produto_id: string;
          quantidade?: number;
          unidade_id?: string | null;
        };
        Update: {
          combo_id?: string;
          id?: string;
          operacao_codigo?: string | null;
          preco_unitario?: number | null;
          produto_id?: string;
          quantidade?: number;
          unidade_id?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'combos_itens_combo_id_fkey';
            columns: ['combo_id'];
            isOneToOne: false;
            referencedRelation: 'combos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'combos_itens_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'combos_itens_unidade_id_fkey';
            columns: ['unidade_id'];
            isOneToOne: false;
            referencedRelation: 'unidades_medida';
            referencedColumns: ['id'];
          },
        ];
      };
      combos_mix_bonus: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          data_fim: string | null;
          data_inicio: string | null;
          descricao: string | null;
          id: string;
          nome: string;
          operacao: string | null;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string | null;
          descricao?: string | null;
          id?: string;
          nome: string;
          operacao?: string | null;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string | null;
          descricao?: string | null;
          id?: string;
          nome?: string;
          operacao?: string | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'combos_mix_bonus_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      combos_mix_bonus_elegiveis: {
        Row: {
          combo_id: string;
          id: string;
          produto_id: string;
        };
        Insert: {
          combo_id: string;
          id?: string;
          produto_id: string;
        };
        Update: {
          combo_id?: string;
          id?: string;
          produto_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'combos_mix_bonus_elegiveis_combo_id_fkey';
            columns: ['combo_id'];
            isOneToOne: false;
            referencedRelation: 'combos_mix_bonus';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'combos_mix_bonus_elegiveis_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
        ];
      };
      combos_mix_bonus_faixa_itens: {
        Row: {
          faixa_id: string;
          id: string;
          preco_unitario: number | null;
          produto_id: string;
        };
        Insert: {
          faixa_id: string;
          id?: string;
          preco_unitario?: number | null;
          produto_id: string;
        };
        Update: {
          faixa_id?: string;
          id?: string;
          preco_unitario?: number | null;
          produto_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'combos_mix_bonus_faixa_itens_faixa_id_fkey';
            columns: ['faixa_id'];
            isOneToOne: false;
            referencedRelation: 'combos_mix_bonus_faixas';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'combos_mix_bonus_faixa_itens_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
        ];
      };
      combos_mix_bonus_faixas: {
        Row: {
          combo_id: string;
          id: string;
          qtd_bonus_maxima: number;
          qtd_venda_minima: number;
        };
        Insert: {
          combo_id: string;
          id?: string;
          qtd_bonus_maxima: number;
          qtd_venda_minima: number;
        };
        Update: {
          combo_id?: string;
          id?: string;
          qtd_bonus_maxima?: number;
          qtd_venda_minima?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'combos_mix_bonus_faixas_combo_id_fkey';
            columns: ['combo_id'];
            isOneToOne: false;
            referencedRelation: 'combos_mix_bonus';
            referencedColumns: ['id'];
          },
        ];
      };
      condicao_forma: {
        Row: {
          condicao_pagamento_id: string;
          forma_pagamento_id: string;
          id: string;
          ordem: number | null;
          tenant_id: string;
        };
        Insert: {
          condicao_pagamento_id: string;
          forma_pagamento_id: string;
          id?: string;
          ordem?: number | null;
          tenant_id?: string;
        };
        Update: {
          condicao_pagamento_id?: string;
          forma_pagamento_id?: string;
          id?: string;
          ordem?: number | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'condicao_forma_condicao_pagamento_id_fkey';
            columns: ['condicao_pagamento_id'];
            isOneToOne: false;
            referencedRelation: 'condicoes_pagamento';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'condicao_forma_forma_pagamento_id_fkey';
            columns: ['forma_pagamento_id'];
            isOneToOne: false;
            referencedRelation: 'formas_pagamento';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'condicao_forma_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      condicao_pag_tabela: {
        Row: {
          condicao_pagamento_codigo: string;
          id: string;
          pr_acrescimo: number | null;
          situacao: string | null;
          tabela_preco_codigo: string;
          tenant_id: string;
          vl_faixa_min: number | null;
        };
        Insert: {
          condicao_pagamento_codigo: string;
          id?: string;
          pr_acrescimo?: number | null;
          situacao?: string | null;
          tabela_preco_codigo: string;
          tenant_id?: string;
          vl_faixa_min?: number | null;
        };
        Update: {
          condicao_pagamento_codigo?: string;
          id?: string;
          pr_acrescimo?: number | null;
          situacao?: string | null;
          tabela_preco_codigo?: string;
          tenant_id?: string;
          vl_faixa_min?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'condicao_pag_tabela_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      condicoes_pagamento: {
        Row: {
          ativo: boolean;
          campos_custom: Json | null;
          codigo: string;
          created_at: string;
          descricao: string;
          dias_primeira_parcela: number | null;
          id: string;
          intervalo_parcelas: number | null;
          parcelas: number | null;
          tenant_id: string;
          valor_minimo_parcela: number | null;
        };
        Insert: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo: string;
          created_at?: string;
          descricao: string;
          dias_primeira_parcela?: number | null;
          id?: string;
          intervalo_parcelas?: number | null;
          parcelas?: number | null;
          tenant_id?: string;
          valor_minimo_parcela?: number | null;
        };
        Update: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo?: string;
          created_at?: string;
          descricao?: string;
          dias_primeira_parcela?: number | null;
          id?: string;
          intervalo_parcelas?: number | null;
          parcelas?: number | null;
          tenant_id?: string;
          valor_minimo_parcela?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'condicoes_pagamento_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      configuracoes: {
        Row: {
          bloquear_cliente_inadimplente: boolean;
          created_at: string;
          exigir_geolocalizacao_pedido: boolean;
          id: string;
          permitir_venda_sem_estoque: boolean;
          reservar_estoque_pedido: boolean;
          tenant_id: string;
          updated_at: string;
          vendedor_id: LoginId;
        };
        Insert: {
          bloquear_cliente_inadimplente?: boolean;
          created_at?: string;
          exigir_geolocalizacao_pedido?: boolean;
          id?: string;
          permitir_venda_sem_estoque?: boolean;
          reservar_estoque_pedido?: boolean;
          tenant_id?: string;
          updated_at?: string;
          vendedor_id?: LoginId;
        };
        Update: {
          bloquear_cliente_inadimplente?: boolean;
          created_at?: string;
          exigir_geolocalizacao_pedido?: boolean;
          id?: string;
          permitir_venda_sem_estoque?: boolean;
          reservar_estoque_pedido?: boolean;
          tenant_id?: string;
          updated_at?: string;
          vendedor_id?: LoginId;
        };
        Relationships: [
          {
            foreignKeyName: 'configuracoes_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_accounts: {
        Row: {
          bairro: string | null;
          cep: string | null;
          cidade: string | null;
          cliente_id: string | null;
          cnpj: string | null;
          company_id: string;
          complemento: string | null;
          created_at: string;
          data_primeiro_contato: string | null;
          email: string | null;
          endereco: string | null;
          id: string;
          inscricao_estadual: string | null;
          instagram: string | null;
          linkedin: string | null;
          nome_fantasia: string | null;
          numero: string | null;
          observacoes: string | null;
          origem: string | null;
          porte: string | null;
          razao_social: string;
          setor: string | null;
          status: string;
          telefone: string | null;
          uf: string | null;
          valor_total_negocios: number;
          website: string | null;
        };
        Insert: {
          bairro?: string | null;
          cep?: string | null;
          cidade?: string | null;
          cliente_id?: string | null;
          cnpj?: string | null;
          company_id: string;
          complemento?: string | null;
          created_at?: string;
          data_primeiro_contato?: string | null;
          email?: string | null;
          endereco?: string | null;
          id?: string;
          inscricao_estadual?: string | null;
          instagram?: string | null;
          linkedin?: string | null;
          nome_fantasia?: string | null;
          numero?: string | null;
          observacoes?: string | null;
          origem?: string | null;
          porte?: string | null;
          razao_social: string;
          setor?: string | null;
          status?: string;
          telefone?: string | null;
          uf?: string | null;
          valor_total_negocios?: number;
          website?: string | null;
        };
        Update: {
          bairro?: string | null;
          cep?: string | null;
          cidade?: string | null;
          cliente_id?: string | null;
          cnpj?: string | null;
          company_id?: string;
          complemento?: string | null;
          created_at?: string;
          data_primeiro_contato?: string | null;
          email?: string | null;
          endereco?: string | null;
          id?: string;
          inscricao_estadual?: string | null;
          instagram?: string | null;
          linkedin?: string | null;
          nome_fantasia?: string | null;
          numero?: string | null;
          observacoes?: string | null;
          origem?: string | null;
          porte?: string | null;
          razao_social?: string;
          setor?: string | null;
          status?: string;
          telefone?: string | null;
          uf?: string | null;
          valor_total_negocios?: number;
          website?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_accounts_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_accounts_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_activities: {
        Row: {
          assigned_to: string | null;
          company_id: string;
          completed_at: string | null;
          contact_id: string | null;
          created_at: string;
          description: string | null;
          due_date: string | null;
          id: string;
          opportunity_id: string | null;
          title: string;
          type: string;
        };
        Insert: {
          assigned_to?: string | null;
          company_id: string;
          completed_at?: string | null;
          contact_id?: string | null;
          created_at?: string;
          description?: string | null;
          due_date?: string | null;
          id?: string;
          opportunity_id?: string | null;
          title: string;
          type?: string;
        };
        Update: {
          assigned_to?: string | null;
          company_id?: string;
          completed_at?: string | null;
          contact_id?: string | null;
          created_at?: string;
          description?: string | null;
          due_date?: string | null;
          id?: string;
          opportunity_id?: string | null;
          title?: string;
          type?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_activities_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_activities_contact_id_fkey';
            columns: ['contact_id'];
            isOneToOne: false;
            referencedRelation: 'crm_contacts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_activities_opportunity_id_fkey';
            columns: ['opportunity_id'];
            isOneToOne: false;
            referencedRelation: 'crm_opportunities';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_automation_actions: {
        Row: {
          action_config: Json;
          action_type: string;
          automation_id: string;
          delay_minutes: number;
          id: string;
          position: number;
        };
        Insert: {
          action_config?: Json;
          action_type: string;
          automation_id: string;
          delay_minutes?: number;
          id?: string;
          position?: number;
        };
        Update: {
          action_config?: Json;
          action_type?: string;
          automation_id?: string;
          delay_minutes?: number;
          id?: string;
          position?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_automation_actions_automation_id_fkey';
            columns: ['automation_id'];
            isOneToOne: false;
            referencedRelation: 'crm_automations';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_automation_logs: {
        Row: {
          actions_executed: Json | null;
          automation_id: string;
          entity_id: string;
          entity_type: string;
          error_message: string | null;
          executed_at: string;
          id: string;
          status: string;
        };
        Insert: {
          actions_executed?: Json | null;
          automation_id: string;
          entity_id: string;
          entity_type: string;
          error_message?: string | null;
          executed_at?: string;
          id?: string;
          status: string;
        };
        Update: {
          actions_executed?: Json | null;
          automation_id?: string;
          entity_id?: string;
          entity_type?: string;
          error_message?: string | null;
          executed_at?: string;
          id?: string;
          status?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_automation_logs_automation_id_fkey';
            columns: ['automation_id'];
            isOneToOne: false;
            referencedRelation: 'crm_automations';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_automations: {
        Row: {
          active_since: string | null;
          company_id: string;
          created_at: string;
          created_by: string | null;
          description: string | null;
          id: string;
          is_active: boolean;
          name: string;
          trigger_config: Json;
          trigger_type: string;
        };
        Insert: {
          active_since?: string | null;
          company_id: string;
          created_at?: string;
          created_by?: string | null;
          description?: string | null;
          id?: string;
          is_active?: boolean;
          name: string;
          trigger_config?: Json;
          trigger_type: string;
        };
        Update: {
          active_since?: string | null;
          company_id?: string;
          created_at?: string;
          created_by?: string | null;
          description?: string | null;
          id?: string;
          is_active?: boolean;
          name?: string;
          trigger_config?: Json;
          trigger_type?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_automations_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_campaign_sends: {
        Row: {
          company_id: string;
          created_at: string;
          error_count: number;
          id: string;
          name: string;
          sent_by: string | null;
          sent_count: number;
          status: string;
          target_ids: string[];
          target_type: string;
          template_id: string | null;
          total_recipients: number;
          working_since: string | null;
        };
        Insert: {
          company_id: string;
          created_at?: string;
          error_count?: number;
          id?: string;
          name: string;
          sent_by?: string | null;
          sent_count?: number;
          status?: string;
          target_ids: string[];
          target_type: string;
          template_id?: string | null;
          total_recipients: number;
          working_since?: string | null;
        };
        Update: {
          company_id?: string;
          created_at?: string;
          error_count?: number;
          id?: string;
          name?: string;
          sent_by?: string | null;
          sent_count?: number;
          status?: string;
          target_ids?: string[];
          target_type?: string;
          template_id?: string | null;
          total_recipients?: number;
          working_since?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_campaign_sends_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_campaign_sends_template_id_fkey';
            columns: ['template_id'];
            isOneToOne: false;
            referencedRelation: 'crm_campaign_templates';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_campaign_templates: {
        Row: {
          available_variables: string[] | null;
          category: string | null;
          company_id: string;
          content: string;
          created_at: string;
          created_by: string | null;
          id: string;
          is_active: boolean;
          name: string;
          updated_at: string;
        };
        Insert: {
          available_variables?: string[] | null;
          category?: string | null;
          company_id: string;
          content: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          is_active?: boolean;
          name: string;
          updated_at?: string;
        };
        Update: {
          available_variables?: string[] | null;
          category?: string | null;
          company_id?: string;
          content?: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          is_active?: boolean;
          name?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_campaign_templates_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_companies: {
        Row: {
          created_at: string;
          id: string;
          name: string;
          slug: string | null;
          tenant_id: string;
        };
        Insert: {
          created_at?: string;
          id?: string;
          name: string;
          slug?: string | null;
          tenant_id?: string;
        };
        Update: {
          created_at?: string;
          id?: string;
          name?: string;
          slug?: string | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_companies_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_company_members: {
        Row: {
          company_id: string;
          created_at: string;
          id: string;
          role: string;
          user_id: string;
        };
        Insert: {
          company_id: string;
          created_at?: string;
          id?: string;
          role?: string;
          user_id: string;
        };
        Update: {
          company_id?: string;
          created_at?: string;
          id?: string;
          role?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_company_members_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_company_members_user_id_fkey';
            columns: ['user_id'];
            isOneToOne: false;
            referencedRelation: 'profiles';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_contacts: {
        Row: {
          account_id: string | null;
          cargo: string | null;
          classification: string;
          company_id: string;
          company_name: string | null;
          created_at: string;
          data_aniversario: string | null;
          departamento: string | null;
          email: string | null;
          email_secundario: string | null;
          id: string;
          is_principal: boolean;
          linkedin: string | null;
          name: string | null;
          notes: string | null;
          phone: string;
          phone_normalized: string | null;
          telefone_secundario: string | null;
          tipo_influencia: string | null;
        };
        Insert: {
          account_id?: string | null;
          cargo?: string | null;
          classification?: string;
          company_id: string;
          company_name?: string | null;
          created_at?: string;
          data_aniversario?: string | null;
          departamento?: string | null;
          email?: string | null;
          email_secundario?: string | null;
          id?: string;
          is_principal?: boolean;
          linkedin?: string | null;
          name?: string | null;
          notes?: string | null;
          phone: string;
          phone_normalized?: never;
          telefone_secundario?: string | null;
          tipo_influencia?: string | null;
        };
        Update: {
          account_id?: string | null;
          cargo?: string | null;
          classification?: string;
          company_id?: string;
          company_name?: string | null;
          created_at?: string;
          data_aniversario?: string | null;
          departamento?: string | null;
          email?: string | null;
          email_secundario?: string | null;
          id?: string;
          is_principal?: boolean;
          linkedin?: string | null;
          name?: string | null;
          notes?: string | null;
          phone?: string;
          phone_normalized?: never;
          telefone_secundario?: string | null;
          tipo_influencia?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_contacts_account_id_fkey';
            columns: ['account_id'];
            isOneToOne: false;
            referencedRelation: 'crm_accounts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_contacts_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_conversation_notes: {
        Row: {
          company_id: string;
          content: string;
          conversation_id: string;
          created_at: string;
          created_by: string | null;
          id: string;
        };
        Insert: {
          company_id: string;
          content: string;
          conversation_id: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
        };
        Update: {
          company_id?: string;
          content?: string;
          conversation_id?: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_conversation_notes_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_conversation_notes_conversation_id_fkey';
            columns: ['conversation_id'];
            isOneToOne: false;
            referencedRelation: 'crm_conversations';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_conversations: {
        Row: {
          company_id: string;
          contact_id: string;
          created_at: string;
          id: string;
          last_message_at: string | null;
          last_message_content: string | null;
          status: string;
          tags: string[] | null;
          unread_count: number;
          updated_at: string;
        };
        Insert: {
          company_id: string;
          contact_id: string;
          created_at?: string;
          id?: string;
          last_message_at?: string | null;
          last_message_content?: string | null;
          status?: string;
          tags?: string[] | null;
          unread_count?: number;
          updated_at?: string;
        };
        Update: {
          company_id?: string;
          contact_id?: string;
          created_at?: string;
          id?: string;
          last_message_at?: string | null;
          last_message_content?: string | null;
          status?: string;
          tags?: string[] | null;
          unread_count?: number;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_conversations_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_conversations_contact_id_fkey';
            columns: ['contact_id'];
            isOneToOne: false;
            referencedRelation: 'crm_contacts';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_documents: {
        Row: {
          account_id: string | null;
          arquivo_url: string | null;
          company_id: string;
          contact_id: string | null;
          created_at: string;
          id: string;
          nome: string;
          opportunity_id: string | null;
          status: string | null;
          tipo: string | null;
        };
        Insert: {
          account_id?: string | null;
          arquivo_url?: string | null;
          company_id: string;
          contact_id?: string | null;
          created_at?: string;
          id?: string;
          nome: string;
          opportunity_id?: string | null;
          status?: string | null;
          tipo?: string | null;
        };
        Update: {
          account_id?: string | null;
          arquivo_url?: string | null;
          company_id?: string;
          contact_id?: string | null;
          created_at?: string;
          id?: string;
          nome?: string;
          opportunity_id?: string | null;
          status?: string | null;
          tipo?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_documents_account_id_fkey';
            columns: ['account_id'];
            isOneToOne: false;
            referencedRelation: 'crm_accounts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_documents_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_documents_contact_id_fkey';
            columns: ['contact_id'];
            isOneToOne: false;
            referencedRelation: 'crm_contacts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_documents_opportunity_id_fkey';
            columns: ['opportunity_id'];
            isOneToOne: false;
            referencedRelation: 'crm_opportunities';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_email_settings: {
        Row: {
          company_id: string;
          from_email: string;
          from_name: string;
          id: string;
          reply_to: string | null;
          signature_html: string | null;
          updated_at: string;
        };
        Insert: {
          company_id: string;
          from_email: string;
          from_name: string;
          id?: string;
          reply_to?: string | null;
          signature_html?: string | null;
          updated_at?: string;
        };
        Update: {
          company_id?: string;
          from_email?: string;
          from_name?: string;
          id?: string;
          reply_to?: string | null;
          signature_html?: string | null;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_email_settings_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: true;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_email_templates: {
        Row: {
          available_variables: string[] | null;
          body_html: string;
          category: string | null;
          company_id: string;
          created_at: string;
          created_by: string | null;
          id: string;
          is_active: boolean;
          name: string;
          subject: string;
          updated_at: string;
        };
        Insert: {
          available_variables?: string[] | null;
          body_html: string;
          category?: string | null;
          company_id: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          is_active?: boolean;
          name: string;
          subject: string;
          updated_at?: string;
        };
        Update: {
          available_variables?: string[] | null;
          body_html?: string;
          category?: string | null;
          company_id?: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          is_active?: boolean;
          name?: string;
          subject?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_email_templates_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_emails: {
        Row: {
          account_id: string | null;
          body_html: string | null;
          company_id: string;
          contact_id: string | null;
          created_at: string;
          id: string;
          lead_id: string | null;
          opportunity_id: string | null;
          sent_by: string | null;
          status: string;
          subject: string;
          to_email: string;
          working_since: string;
        };
        Insert: {
          account_id?: string | null;
          body_html?: string | null;
          company_id: string;
          contact_id?: string | null;
          created_at?: string;
          id?: string;
          lead_id?: string | null;
          opportunity_id?: string | null;
          sent_by?: string | null;
          status?: string;
          subject: string;
          to_email: string;
          working_since?: string;
        };
        Update: {
          account_id?: string | null;
          body_html?: string | null;
          company_id?: string;
          contact_id?: string | null;
          created_at?: string;
          id?: string;
          lead_id?: string | null;
          opportunity_id?: string | null;
          sent_by?: string | null;
          status?: string;
          subject?: string;
          to_email?: string;
          working_since?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_emails_account_id_fkey';
            columns: ['account_id'];
            isOneToOne: false;
            referencedRelation: 'crm_accounts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_emails_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_emails_contact_id_fkey';
            columns: ['contact_id'];
            isOneToOne: false;
            referencedRelation: 'crm_contacts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_emails_lead_id_fkey';
            columns: ['lead_id'];
            isOneToOne: false;
            referencedRelation: 'crm_leads';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_emails_opportunity_id_fkey';
            columns: ['opportunity_id'];
            isOneToOne: false;
            referencedRelation: 'crm_opportunities';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_evolution_instances: {
        Row: {
          api_key: string;
          api_url: string;
          company_id: string;
          created_at: string;
          id: string;
          instance_name: string;
          is_connected: boolean;
          qr_code: string | null;
          signs_posts: boolean;
        };
        Insert: {
          api_key: string;
          api_url: string;
          company_id: string;
          created_at?: string;
          id?: string;
          instance_name: string;
          is_connected?: boolean;
          qr_code?: string | null;
          signs_posts?: boolean;
        };
        Update: {
          api_key?: string;
          api_url?: string;
          company_id?: string;
          created_at?: string;
          id?: string;
          instance_name?: string;
          is_connected?: boolean;
          qr_code?: string | null;
          signs_posts?: boolean;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_evolution_instances_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: true;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_lead_comments: {
        Row: {
          content: string;
          created_at: string;
          id: string;
          lead_id: string;
          user_id: string;
        };
        Insert: {
          content: string;
          created_at?: string;
          id?: string;
          lead_id: string;
          user_id?: string;
        };
        Update: {
          content?: string;
          created_at?: string;
          id?: string;
          lead_id?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_lead_comments_lead_id_fkey';
            columns: ['lead_id'];
            isOneToOne: false;
            referencedRelation: 'crm_leads';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_lead_statuses: {
        Row: {
          ativo: boolean;
          company_id: string;
          cor: string;
          created_at: string;
          id: string;
          nome: string;
          ordem: number;
        };
        Insert: {
          ativo?: boolean;
          company_id: string;
          cor?: string;
          created_at?: string;
          id?: string;
          nome: string;
          ordem?: number;
        };
        Update: {
          ativo?: boolean;
          company_id?: string;
          cor?: string;
          created_at?: string;
          id?: string;
          nome?: string;
          ordem?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_lead_statuses_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_leads: {
        Row: {
          cliente_id: string;
          company_id: string;
          created_at: string;
          id: string;
          modo: string;
          motivo: string | null;
          motivo_perda: string | null;
          observacoes: string | null;
          parametros_geracao: Json | null;
          score: number;
          score_explicacao: Json | null;
          status: string;
          sugestoes_produtos: Json | null;
          tipo: string | null;
          valor_sugerido: number | null;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          cliente_id: string;
          company_id: string;
          created_at?: string;
          id?: string;
          modo?: string;
          motivo?: string | null;
          motivo_perda?: string | null;
          observacoes?: string | null;
          parametros_geracao?: Json | null;
          score?: number;
          score_explicacao?: Json | null;
          status?: string;
          sugestoes_produtos?: Json | null;
          tipo?: string | null;
          valor_sugerido?: number | null;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          cliente_id?: string;
          company_id?: string;
          created_at?: string;
          id?: string;
          modo?: string;
          motivo?: string | null;
          motivo_perda?: string | null;
          observacoes?: string | null;
          parametros_geracao?: Json | null;
          score?: number;
          score_explicacao?: Json | null;
          status?: string;
          sugestoes_produtos?: Json | null;
          tipo?: string | null;
          valor_sugerido?: number | null;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_leads_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_leads_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_leads_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_leads_config: {
        Row: {
          company_id: string;
          id: string;
          limite_alerta_percentual: number;
          peso_credito: number;
          peso_frequencia: number;
          peso_recencia: number;
          peso_ticket: number;
        };
        Insert: {
          company_id: string;
          id?: string;
          limite_alerta_percentual?: number;
          peso_credito?: number;
          peso_frequencia?: number;
          peso_recencia?: number;
          peso_ticket?: number;
        };
        Update: {
          company_id?: string;
          id?: string;
          limite_alerta_percentual?: number;
          peso_credito?: number;
          peso_frequencia?: number;
          peso_recencia?: number;
          peso_ticket?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_leads_config_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: true;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_messages: {
        Row: {
          content: string | null;
          conversation_id: string;
          created_at: string;
          external_id: string | null;
          id: string;
          is_from_contact: boolean;
          media_url: string | null;
          message_type: string;
          stored_at: string;
        };
        Insert: {
          content?: string | null;
          conversation_id: string;
          created_at?: string;
          external_id?: string | null;
          id?: string;
          is_from_contact?: boolean;
          media_url?: string | null;
          message_type?: string;
          stored_at?: string;
        };
        Update: {
          content?: string | null;
          conversation_id?: string;
          created_at?: string;
          external_id?: string | null;
          id?: string;
          is_from_contact?: boolean;
          media_url?: string | null;
          message_type?: string;
          stored_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_messages_conversation_id_fkey';
            columns: ['conversation_id'];
            isOneToOne: false;
            referencedRelation: 'crm_conversations';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_opportunities: {
        Row: {
          account_id: string | null;
          assigned_to: string | null;
          company_id: string;
          contact_id: string | null;
          created_at: string;
          expected_close_date: string | null;
          id: string;
          lead_status_id: string | null;
          lost_reason: string | null;
          notes: string | null;
          probability: number;
          stage_id: string | null;
          status: string;
          title: string;
          updated_at: string;
          value: number;
        };
        Insert: {
          account_id?: string | null;
          assigned_to?: string | null;
          company_id: string;
          contact_id?: string | null;
          created_at?: string;
          expected_close_date?: string | null;
          id?: string;
          lead_status_id?: string | null;
          lost_reason?: string | null;
          notes?: string | null;
          probability?: number;
          stage_id?: string | null;
          status?: string;
          title: string;
          updated_at?: string;
          value?: number;
        };
        Update: {
          account_id?: string | null;
          assigned_to?: string | null;
          company_id?: string;
          contact_id?: string | null;
          created_at?: string;
          expected_close_date?: string | null;
          id?: string;
          lead_status_id?: string | null;
          lost_reason?: string | null;
          notes?: string | null;
          probability?: number;
          stage_id?: string | null;
          status?: string;
          title?: string;
          updated_at?: string;
          value?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_opportunities_account_id_fkey';
            columns: ['account_id'];
            isOneToOne: false;
            referencedRelation: 'crm_accounts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_opportunities_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_opportunities_contact_id_fkey';
            columns: ['contact_id'];
            isOneToOne: false;
            referencedRelation: 'crm_contacts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_opportunities_lead_status_id_fkey';
            columns: ['lead_status_id'];
            isOneToOne: false;
            referencedRelation: 'crm_lead_statuses';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_opportunities_stage_id_fkey';
            columns: ['stage_id'];
            isOneToOne: false;
            referencedRelation: 'crm_pipeline_stages';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_opportunity_comments: {
        Row: {
          content: string;
          created_at: string;
          id: string;
          opportunity_id: string;
          user_id: string;
        };
        Insert: {
          content: string;
          created_at?: string;
          id?: string;
          opportunity_id: string;
          user_id?: string;
        };
        Update: {
          content?: string;
          created_at?: string;
          id?: string;
          opportunity_id?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_opportunity_comments_opportunity_id_fkey';
            columns: ['opportunity_id'];
            isOneToOne: false;
            referencedRelation: 'crm_opportunities';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_opportunity_tags: {
        Row: {
          id: string;
          opportunity_id: string;
          tag_id: string;
        };
        Insert: {
          id?: string;
          opportunity_id: string;
          tag_id: string;
        };
        Update: {
          id?: string;
          opportunity_id?: string;
          tag_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_opportunity_tags_opportunity_id_fkey';
            columns: ['opportunity_id'];
            isOneToOne: false;
            referencedRelation: 'crm_opportunities';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_opportunity_tags_tag_id_fkey';
            columns: ['tag_id'];
            isOneToOne: false;
            referencedRelation: 'crm_tags';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_pipeline_stages: {
        Row: {
          color: string;
          company_id: string;
          created_at: string;
          id: string;
          name: string;
          position: number;
        };
        Insert: {
          color?: string;
          company_id: string;
          created_at?: string;
          id?: string;
          name: string;
          position?: number;
        };
        Update: {
          color?: string;
          company_id?: string;
          created_at?: string;
          id?: string;
          name?: string;
          position?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_pipeline_stages_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_proposal_items: {
        Row: {
          description: string;
          discount_percent: number;
          id: string;
          produto_id: string | null;
          proposal_id: string;
          quantity: number;
          total_price: number;
          unit_price: number;
        };
        Insert: {
          description?: string;
          discount_percent?: number;
          id?: string;
          produto_id?: string | null;
          proposal_id: string;
          quantity?: number;
          total_price?: number;
          unit_price?: number;
        };
        Update: {
          description?: string;
          discount_percent?: number;
          id?: string;
          produto_id?: string | null;
          proposal_id?: string;
          quantity?: number;
          total_price?: number;
          unit_price?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_proposal_items_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_proposal_items_proposal_id_fkey';
            columns: ['proposal_id'];
            isOneToOne: false;
            referencedRelation: 'crm_proposals';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_proposals: {
        Row: {
          accepted_at: string | null;
          account_id: string | null;
          company_id: string;
          contact_id: string | null;
          content: Json;
          created_at: string;
          created_by: string | null;
          id: string;
          last_viewed_at: string | null;
          opportunity_id: string | null;
          pdf_url: string | null;
          status: string;
          template_id: string | null;
          title: string;
          total_value: number;
          valid_until: string | null;
          view_count: number;
        };
        Insert: {
          accepted_at?: string | null;
          account_id?: string | null;
          company_id: string;
          contact_id?: string | null;
          content?: Json;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          last_viewed_at?: string | null;
          opportunity_id?: string | null;
          pdf_url?: string | null;
          status?: string;
          template_id?: string | null;
          title: string;
          total_value?: number;
          valid_until?: string | null;
          view_count?: number;
        };
        Update: {
          accepted_at?: string | null;
          account_id?: string | null;
          company_id?: string;
          contact_id?: string | null;
          content?: Json;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          last_viewed_at?: string | null;
          opportunity_id?: string | null;
          pdf_url?: string | null;
          status?: string;
          template_id?: string | null;
          title?: string;
          total_value?: number;
          valid_until?: string | null;
          view_count?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_proposals_account_id_fkey';
            columns: ['account_id'];
            isOneToOne: false;
            referencedRelation: 'crm_accounts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_proposals_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_proposals_contact_id_fkey';
            columns: ['contact_id'];
            isOneToOne: false;
            referencedRelation: 'crm_contacts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_proposals_opportunity_id_fkey';
            columns: ['opportunity_id'];
            isOneToOne: false;
            referencedRelation: 'crm_opportunities';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_quick_replies: {
        Row: {
          category: string | null;
          company_id: string;
          content: string;
          created_at: string;
          created_by: string | null;
          id: string;
          shortcut: string | null;
          title: string;
        };
        Insert: {
          category?: string | null;
          company_id: string;
          content: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          shortcut?: string | null;
          title: string;
        };
        Update: {
          category?: string | null;
          company_id?: string;
          content?: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          shortcut?: string | null;
          title?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_quick_replies_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_rdstation_webhook_logs: {
        Row: {
          company_id: string;
          created_at: string;
          dedup: boolean;
          error: string | null;
          id: string;
          opportunity_id: string | null;
          rd_lead_email: string | null;
          rd_lead_id: string | null;
          rd_lead_name: string | null;
          status: string;
          webhook_id: string;
        };
        Insert: {
          company_id: string;
          created_at?: string;
          dedup?: boolean;
          error?: string | null;
          id?: string;
          opportunity_id?: string | null;
          rd_lead_email?: string | null;
          rd_lead_id?: string | null;
          rd_lead_name?: string | null;
          status: string;
          webhook_id: string;
        };
        Update: {
          company_id?: string;
          created_at?: string;
          dedup?: boolean;
          error?: string | null;
          id?: string;
          opportunity_id?: string | null;
          rd_lead_email?: string | null;
          rd_lead_id?: string | null;
          rd_lead_name?: string | null;
          status?: string;
          webhook_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_rdstation_webhook_logs_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_rdstation_webhook_logs_opportunity_id_fkey';
            columns: ['opportunity_id'];
            isOneToOne: false;
            referencedRelation: 'crm_opportunities';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_rdstation_webhook_logs_webhook_id_fkey';
            columns: ['webhook_id'];
            isOneToOne: false;
            referencedRelation: 'crm_rdstation_webhooks';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_rdstation_webhooks: {
        Row: {
          assigned_to_user_id: string | null;
          ativo: boolean;
          company_id: string;
          created_at: string;
          default_tags: string[];
          id: string;
          last_received_at: string | null;
          nome: string;
          pipeline_stage_id: string | null;
          secret_token: string;
          tenant_id: string;
          total_criados: number;
          total_duplicados: number;
          total_recebidos: number;
        };
        Insert: {
          assigned_to_user_id?: string | null;
          ativo?: boolean;
          company_id: string;
          created_at?: string;
          default_tags?: string[];
          id?: string;
          last_received_at?: string | null;
          nome: string;
          pipeline_stage_id?: string | null;
          secret_token?: string;
          tenant_id?: string;
          total_criados?: number;
          total_duplicados?: number;
          total_recebidos?: number;
        };
        Update: {
          assigned_to_user_id?: string | null;
          ativo?: boolean;
          company_id?: string;
          created_at?: string;
          default_tags?: string[];
          id?: string;
          last_received_at?: string | null;
          nome?: string;
          pipeline_stage_id?: string | null;
          secret_token?: string;
          tenant_id?: string;
          total_criados?: number;
          total_duplicados?: number;
          total_recebidos?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_rdstation_webhooks_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_rdstation_webhooks_pipeline_stage_id_fkey';
            columns: ['pipeline_stage_id'];
            isOneToOne: false;
            referencedRelation: 'crm_pipeline_stages';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_rdstation_webhooks_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_sales_goals: {
        Row: {
          company_id: string;
          goal_value: number;
          id: string;
          month: string;
        };
        Insert: {
          company_id: string;
          goal_value: number;
          id?: string;
          month: string;
        };
        Update: {
          company_id?: string;
          goal_value?: number;
          id?: string;
          month?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_sales_goals_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_sales_targets: {
        Row: {
          company_id: string;
          created_at: string;
          created_by: string | null;
          id: string;
          period_start: string;
          period_type: string;
          target_deals: number | null;
          target_value: number;
          user_id: string | null;
        };
        Insert: {
          company_id: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          period_start: string;
          period_type?: string;
          target_deals?: number | null;
          target_value: number;
          user_id?: string | null;
        };
        Update: {
          company_id?: string;
          created_at?: string;
          created_by?: string | null;
          id?: string;
          period_start?: string;
          period_type?: string;
          target_deals?: number | null;
          target_value?: number;
          user_id?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_sales_targets_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_tags: {
        Row: {
          category: string | null;
          color: string;
          company_id: string;
          created_at: string;
          id: string;
          name: string;
        };
        Insert: {
          category?: string | null;
          color?: string;
          company_id: string;
          created_at?: string;
          id?: string;
          name: string;
        };
        Update: {
          category?: string | null;
          color?: string;
          company_id?: string;
          created_at?: string;
          id?: string;
          name?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_tags_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_ticket_comments: {
        Row: {
          content: string;
          created_at: string;
          id: string;
          is_internal: boolean;
          ticket_id: string;
          user_id: string;
        };
        Insert: {
          content: string;
          created_at?: string;
          id?: string;
          is_internal?: boolean;
          ticket_id: string;
          user_id?: string;
        };
        Update: {
          content?: string;
          created_at?: string;
          id?: string;
          is_internal?: boolean;
          ticket_id?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_ticket_comments_ticket_id_fkey';
            columns: ['ticket_id'];
            isOneToOne: false;
            referencedRelation: 'crm_tickets';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_tickets: {
        Row: {
          account_id: string | null;
          assigned_to: string | null;
          closed_at: string | null;
          company_id: string;
          contact_id: string | null;
          created_at: string;
          created_by: string | null;
          descricao: string | null;
          first_response_at: string | null;
          id: string;
          prioridade: string;
          resolved_at: string | null;
          status: string;
          tipo: string;
          titulo: string;
        };
        Insert: {
          account_id?: string | null;
          assigned_to?: string | null;
          closed_at?: string | null;
          company_id: string;
          contact_id?: string | null;
          created_at?: string;
          created_by?: string | null;
          descricao?: string | null;
          first_response_at?: string | null;
          id?: string;
          prioridade?: string;
          resolved_at?: string | null;
          status?: string;
          tipo?: string;
          titulo: string;
        };
        Update: {
          account_id?: string | null;
          assigned_to?: string | null;
          closed_at?: string | null;
          company_id?: string;
          contact_id?: string | null;
          created_at?: string;
          created_by?: string | null;
          descricao?: string | null;
          first_response_at?: string | null;
          id?: string;
          prioridade?: string;
          resolved_at?: string | null;
          status?: string;
          tipo?: string;
          titulo?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_tickets_account_id_fkey';
            columns: ['account_id'];
            isOneToOne: false;
            referencedRelation: 'crm_accounts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_tickets_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_tickets_contact_id_fkey';
            columns: ['contact_id'];
            isOneToOne: false;
            referencedRelation: 'crm_contacts';
            referencedColumns: ['id'];
          },
        ];
      };
      crm_timeline: {
        Row: {
          account_id: string | null;
          company_id: string;
          contact_id: string | null;
          created_at: string;
          descricao: string | null;
          id: string;
          metadata: Json | null;
          tipo: string;
          titulo: string;
        };
        Insert: {
          account_id?: string | null;
          company_id: string;
          contact_id?: string | null;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          metadata?: Json | null;
          tipo: string;
          titulo: string;
        };
        Update: {
          account_id?: string | null;
          company_id?: string;
          contact_id?: string | null;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          metadata?: Json | null;
          tipo?: string;
          titulo?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'crm_timeline_account_id_fkey';
            columns: ['account_id'];
            isOneToOne: false;
            referencedRelation: 'crm_accounts';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_timeline_company_id_fkey';
            columns: ['company_id'];
            isOneToOne: false;
            referencedRelation: 'crm_companies';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'crm_timeline_contact_id_fkey';
            columns: ['contact_id'];
            isOneToOne: false;
            referencedRelation: 'crm_contacts';
            referencedColumns: ['id'];
          },
        ];
      };
      csv_mapping_templates: {
        Row: {
          created_at: string;
          created_by: string | null;
          field_mappings: Json;
          id: string;
          name: string;
          target_table: string;
          tenant_id: string;
        };
        Insert: {
          created_at?: string;
          created_by?: string | null;
          field_mappings?: Json;
          id?: string;
          name: string;
          target_table: string;
          tenant_id?: string;
        };
        Update: {
          created_at?: string;
          created_by?: string | null;
          field_mappings?: Json;
          id?: string;
          name?: string;
          target_table?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'csv_mapping_templates_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      custom_field_options: {
        Row: {
          active: boolean;
          field_id: string;
          id: string;
          label: string;
          order_index: number;
          value: string;
        };
        Insert: {
          active?: boolean;
          field_id: string;
          id?: string;
          label: string;
          order_index?: number;
          value: string;
        };
        Update: {
          active?: boolean;
          field_id?: string;
          id?: string;
          label?: string;
          order_index?: number;
          value?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'custom_field_options_field_id_fkey';
            columns: ['field_id'];
            isOneToOne: false;
            referencedRelation: 'custom_fields';
            referencedColumns: ['id'];
          },
        ];
      };
      custom_fields: {
        Row: {
          active: boolean;
          created_at: string;
          data_type: string;
          default_value: Json | null;
          entity_type: string;
          help_text: string | null;
          id: string;
          key: string;
          label: string;
          lookup_entity: string | null;
          lookup_label_field: string | null;
          lookup_match_field: string | null;
          order_index: number;
          required: boolean;
          tenant_id: string;
          validation_json: Json | null;
          visibility_json: Json | null;
        };
        Insert: {
          active?: boolean;
          created_at?: string;
          data_type: string;
          default_value?: Json | null;
          entity_type: string;
          help_text?: string | null;
          id?: string;
          key: string;
          label: string;
          lookup_entity?: string | null;
          lookup_label_field?: string | null;
          lookup_match_field?: string | null;
          order_index?: number;
          required?: boolean;
          tenant_id?: string;
          validation_json?: Json | null;
          visibility_json?: Json | null;
        };
        Update: {
          active?: boolean;
          created_at?: string;
          data_type?: string;
          default_value?: Json | null;
          entity_type?: string;
          help_text?: string | null;
          id?: string;
          key?: string;
          label?: string;
          lookup_entity?: string | null;
          lookup_label_field?: string | null;
          lookup_match_field?: string | null;
          order_index?: number;
          required?: boolean;
          tenant_id?: string;
          validation_json?: Json | null;
          visibility_json?: Json | null;
        };
        Relationships: [
          {
            foreignKeyName: 'custom_fields_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      custom_sqls: {
        Row: {
          created_at: string;
          created_by: string | null;
          id: string;
          name: string;
          sql: string;
          tenant_id: string;
        };
        Insert: {
          created_at?: string;
          created_by?: string | null;
          id?: string;
          name: string;
          sql: string;
          tenant_id?: string;
        };
        Update: {
          created_at?: string;
          created_by?: string | null;
          id?: string;
          name?: string;
          sql?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'custom_sqls_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      customer_clusters: {
        Row: {
          calculado_em: string;
          cor: string | null;
          descricao: string | null;
          id: string;
          nome: string;
          potencial_alto: boolean;
          risco_churn: boolean;
          tenant_id: string;
          total_clientes: number;
          valor_total_periodo: number;
        };
        Insert: {
          calculado_em?: string;
          cor?: string | null;
          descricao?: string | null;
          id?: string;
          nome: string;
          potencial_alto?: boolean;
          risco_churn?: boolean;
          tenant_id?: string;
          total_clientes?: number;
          valor_total_periodo?: number;
        };
        Update: {
          calculado_em?: string;
          cor?: string | null;
          descricao?: string | null;
          id?: string;
          nome?: string;
          potencial_alto?: boolean;
          risco_churn?: boolean;
          tenant_id?: string;
          total_clientes?: number;
          valor_total_periodo?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'customer_clusters_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      desconto_maximo_uf_valor: {
        Row: {
          ativo: boolean;
          created_at: string;
          id: string;
          sg_uf: string | null;
          tenant_id: string;
          vl_desconto: number;
          vl_pedido: number;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          sg_uf?: string | null;
          tenant_id?: string;
          vl_desconto: number;
          vl_pedido: number;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          sg_uf?: string | null;
          tenant_id?: string;
          vl_desconto?: number;
          vl_pedido?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'desconto_maximo_uf_valor_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      desconto_maximo_vendedor: {
        Row: {
          created_at: string;
          id: string;
          percentual_desconto: number;
          produto_id: string | null;
          tenant_id: string;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          created_at?: string;
          id?: string;
          percentual_desconto: number;
          produto_id?: string | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          created_at?: string;
          id?: string;
          percentual_desconto?: number;
          produto_id?: string | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'desconto_maximo_vendedor_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'desconto_maximo_vendedor_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'desconto_maximo_vendedor_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      empresa_configuracoes: {
        Row: {
          aprovacao_pedido_com_observacao: boolean;
          bairro: string | null;
          bloquear_digitacao_pedidos: boolean;
          celular: string | null;
          cep: string | null;
          cidade: string | null;
          cnpj: string | null;
          complemento: string | null;
          condicao_pag_vinculada_tabela: boolean;
          controle_bonificacao_ativo: boolean;
          created_at: string;
          email: string | null;
          endereco: string | null;
          erp_api_token: string | null;
          erp_api_url: string | null;
          erp_config: Json | null;
          erp_envio_automatico: boolean;
          erp_envio_horarios: Json | null;
          erp_envio_intervalo_min: number | null;
          erp_integration_type: string | null;
          erp_status_pos_envio: string | null;
          exibir_estoque_pesquisa: boolean;
          geocoding_api_key: string | null;
          geocoding_provider: string | null;
          id: string;
          inscricao_estadual: string | null;
          iqv_peso_margem: number | null;
          iqv_peso_mix: number | null;
          iqv_peso_ticket: number | null;
          jornada_diaria_minutos: number | null;
          limite_flexibilidade_preco: number | null;
          logo_url: string | null;
          modulo_mix_comercial_ativo: boolean;
          nome_fantasia: string | null;
          numero: string | null;
          operacao_bonificacao_codigo: string | null;
          permitir_cadastro_cliente: boolean;
          permitir_envio_aprovacao: boolean;
          prazo_minimo_entrega: number | null;
          razao_social: string | null;
          restringir_tabela_preco_cliente: boolean;
          tabela_preco_bonificacao_id: string | null;
          telefone: string | null;
          tempo_medio_visita_minutos: number | null;
          tenant_id: string;
          uf: string | null;
          updated_at: string;
          validar_valor_minimo_parcela: boolean;
          valor_maximo_bonificacao_sem_aprovacao: number | null;
          valor_minimo_pedido: number | null;
          velocidade_media_kmh: number | null;
          website: string | null;
        };
        Insert: {
          aprovacao_pedido_com_observacao?: boolean;
          bairro?: string | null;
          bloquear_digitacao_pedidos?: boolean;
          celular?: string | null;
          cep?: string | null;
          cidade?: string | null;
          cnpj?: string | null;
          complemento?: string | null;
          condicao_pag_vinculada_tabela?: boolean;
          controle_bonificacao_ativo?: boolean;
          created_at?: string;
          email?: string | null;
          endereco?: string | null;
          erp_api_token?: string | null;
          erp_api_url?: string | null;
          erp_config?: Json | null;
          erp_envio_automatico?: boolean;
          erp_envio_horarios?: Json | null;
          erp_envio_intervalo_min?: number | null;
          erp_integration_type?: string | null;
          erp_status_pos_envio?: string | null;
          exibir_estoque_pesquisa?: boolean;
          geocoding_api_key?: string | null;
          geocoding_provider?: string | null;
          id?: string;
          inscricao_estadual?: string | null;
          iqv_peso_margem?: number | null;
          iqv_peso_mix?: number | null;
          iqv_peso_ticket?: number | null;
          jornada_diaria_minutos?: number | null;
          limite_flexibilidade_preco?: number | null;
          logo_url?: string | null;
          modulo_mix_comercial_ativo?: boolean;
          nome_fantasia?: string | null;
          numero?: string | null;
          operacao_bonificacao_codigo?: string | null;
          permitir_cadastro_cliente?: boolean;
          permitir_envio_aprovacao?: boolean;
          prazo_minimo_entrega?: number | null;
          razao_social?: string | null;
          restringir_tabela_preco_cliente?: boolean;
          tabela_preco_bonificacao_id?: string | null;
          telefone?: string | null;
          tempo_medio_visita_minutos?: number | null;
          tenant_id?: string;
          uf?: string | null;
          updated_at?: string;
          validar_valor_minimo_parcela?: boolean;
          valor_maximo_bonificacao_sem_aprovacao?: number | null;
          valor_minimo_pedido?: number | null;
          velocidade_media_kmh?: number | null;
          website?: string | null;
        };
        Update: {
          aprovacao_pedido_com_observacao?: boolean;
          bairro?: string | null;
          bloquear_digitacao_pedidos?: boolean;
          celular?: string | null;
          cep?: string | null;
          cidade?: string | null;
          cnpj?: string | null;
          complemento?: string | null;
          condicao_pag_vinculada_tabela?: boolean;
          controle_bonificacao_ativo?: boolean;
          created_at?: string;
          email?: string | null;
          endereco?: string | null;
          erp_api_token?: string | null;
          erp_api_url?: string | null;
          erp_config?: Json | null;
          erp_envio_automatico?: boolean;
          erp_envio_horarios?: Json | null;
          erp_envio_intervalo_min?: number | null;
          erp_integration_type?: string | null;
          erp_status_pos_envio?: string | null;
          exibir_estoque_pesquisa?: boolean;
          geocoding_api_key?: string | null;
          geocoding_provider?: string | null;
          id?: string;
          inscricao_estadual?: string | null;
          iqv_peso_margem?: number | null;
          iqv_peso_mix?: number | null;
          iqv_peso_ticket?: number | null;
          jornada_diaria_minutos?: number | null;
          limite_flexibilidade_preco?: number | null;
          logo_url?: string | null;
          modulo_mix_comercial_ativo?: boolean;
          nome_fantasia?: string | null;
          numero?: string | null;
          operacao_bonificacao_codigo?: string | null;
          permitir_cadastro_cliente?: boolean;
          permitir_envio_aprovacao?: boolean;
          prazo_minimo_entrega?: number | null;
          razao_social?: string | null;
          restringir_tabela_preco_cliente?: boolean;
          tabela_preco_bonificacao_id?: string | null;
          telefone?: string | null;
          tempo_medio_visita_minutos?: number | null;
          tenant_id?: string;
          uf?: string | null;
          updated_at?: string;
          validar_valor_minimo_parcela?: boolean;
          valor_maximo_bonificacao_sem_aprovacao?: number | null;
          valor_minimo_pedido?: number | null;
          velocidade_media_kmh?: number | null;
          website?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'empresa_configuracoes_tabela_preco_bonificacao_id_fkey';
            columns: ['tabela_preco_bonificacao_id'];
            isOneToOne: false;
            referencedRelation: 'tabelas_preco';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'empresa_configuracoes_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: true;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      erp_export_log: {
        Row: {
          error: string | null;
          executed_at: string;
          executed_mode: string | null;
          http_status: number | null;
          id: string;
          payload_itens: Json | null;
          payload_pedido: Json | null;
          pedido_numero: string | null;
          response_body: string | null;
          success: boolean;
          tenant_id: string;
        };
        Insert: {
          error?: string | null;
          executed_at?: string;
          executed_mode?: string | null;
          http_status?: number | null;
          id?: string;
          payload_itens?: Json | null;
          payload_pedido?: Json | null;
          pedido_numero?: string | null;
          response_body?: string | null;
          success: boolean;
          tenant_id?: string;
        };
        Update: {
          error?: string | null;
          executed_at?: string;
          executed_mode?: string | null;
          http_status?: number | null;
          id?: string;
          payload_itens?: Json | null;
          payload_pedido?: Json | null;
          pedido_numero?: string | null;
          response_body?: string | null;
          success?: boolean;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'erp_export_log_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      executive_snapshots: {
        Row: {
          calculado_em: string;
          faturamento_realizado: number | null;
          id: string;
          periodo_referencia: string;
          taxa_adocao_sugestoes: number | null;
          tenant_id: string;
          ticket_medio: number | null;
          total_clientes_ativos: number | null;
          variacao_faturamento: number | null;
        };
        Insert: {
          calculado_em?: string;
          faturamento_realizado?: number | null;
          id?: string;
          periodo_referencia: string;
          taxa_adocao_sugestoes?: number | null;
          tenant_id?: string;
          ticket_medio?: number | null;
          total_clientes_ativos?: number | null;
          variacao_faturamento?: number | null;
        };
        Update: {
          calculado_em?: string;
          faturamento_realizado?: number | null;
          id?: string;
          periodo_referencia?: string;
          taxa_adocao_sugestoes?: number | null;
          tenant_id?: string;
          ticket_medio?: number | null;
          total_clientes_ativos?: number | null;
          variacao_faturamento?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'executive_snapshots_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      expense_approvals: {
        Row: {
          action: string;
          actor_name: string | null;
          actor_user_id: string | null;
          comment: string | null;
          created_at: string;
          expense_id: string;
          id: string;
        };
        Insert: {
          action: string;
          actor_name?: string | null;
          actor_user_id?: string | null;
          comment?: string | null;
          created_at?: string;
          expense_id: string;
          id?: string;
        };
        Update: {
          action?: string;
          actor_name?: string | null;
          actor_user_id?: string | null;
          comment?: string | null;
          created_at?: string;
          expense_id?: string;
          id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'expense_approvals_expense_id_fkey';
            columns: ['expense_id'];
            isOneToOne: false;
            referencedRelation: 'supervisor_expenses';
            referencedColumns: ['id'];
          },
        ];
      };
      expense_attachments: {
        Row: {
          ai_analysis: Json | null;
          created_at: string;
          expense_id: string;
          file_name: string | null;
          file_url: string;
          id: string;
          mime_type: string | null;
          size_bytes: number | null;
          thumb_url: string | null;
          upload_status: string | null;
        };
        Insert: {
          ai_analysis?: Json | null;
          created_at?: string;
          expense_id: string;
          file_name?: string | null;
          file_url: string;
          id?: string;
          mime_type?: string | null;
          size_bytes?: number | null;
          thumb_url?: string | null;
          upload_status?: string | null;
        };
        Update: {
          ai_analysis?: Json | null;
          created_at?: string;
          expense_id?: string;
          file_name?: string | null;
          file_url?: string;
          id?: string;
          mime_type?: string | null;
          size_bytes?: number | null;
          thumb_url?: string | null;
          upload_status?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'expense_attachments_expense_id_fkey';
            columns: ['expense_id'];
            isOneToOne: false;
            referencedRelation: 'supervisor_expenses';
            referencedColumns: ['id'];
          },
        ];
      };
      expense_categories: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          daily_limit: number | null;
          icone: string | null;
          id: string;
          max_amount: number | null;
          nome: string;
          ordem: number;
          reimbursable: boolean;
          requires_receipt: boolean;
          tenant_id: string | null;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          daily_limit?: number | null;
          icone?: string | null;
          id?: string;
          max_amount?: number | null;
          nome: string;
          ordem?: number;
          reimbursable?: boolean;
          requires_receipt?: boolean;
          tenant_id?: string | null;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          daily_limit?: number | null;
          icone?: string | null;
          id?: string;
          max_amount?: number | null;
          nome?: string;
          ordem?: number;
          reimbursable?: boolean;
          requires_receipt?: boolean;
          tenant_id?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'expense_categories_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      expense_reports: {
        Row: {
          created_at: string;
          expense_count: number;
          generated_by: string | null;
          id: string;
          period_end: string;
          period_start: string;
          supervisor_filter: VendedorId | null;
          tenant_id: string;
          total_amount: number;
        };
        Insert: {
          created_at?: string;
          expense_count: number;
          generated_by?: string | null;
          id?: string;
          period_end: string;
          period_start: string;
          supervisor_filter?: VendedorId | null;
          tenant_id?: string;
          total_amount: number;
        };
        Update: {
          created_at?: string;
          expense_count?: number;
          generated_by?: string | null;
          id?: string;
          period_end?: string;
          period_start?: string;
          supervisor_filter?: VendedorId | null;
          tenant_id?: string;
          total_amount?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'expense_reports_supervisor_filter_fkey';
            columns: ['supervisor_filter'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'expense_reports_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      expense_validation_config: {
        Row: {
          auto_flag_on_violation: boolean;
          id: string;
          prohibited_terms: string[];
          require_valid_document: boolean;
          tenant_id: string;
          validation_enabled: boolean;
        };
        Insert: {
          auto_flag_on_violation?: boolean;
          id?: string;
          prohibited_terms?: string[];
          require_valid_document?: boolean;
          tenant_id?: string;
          validation_enabled?: boolean;
        };
        Update: {
          auto_flag_on_violation?: boolean;
          id?: string;
          prohibited_terms?: string[];
          require_valid_document?: boolean;
          tenant_id?: string;
          validation_enabled?: boolean;
        };
        Relationships: [
          {
            foreignKeyName: 'expense_validation_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: true;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      external_db_config: {
        Row: {
          ativo: boolean;
          created_at: string;
          database_name: string;
          host: string;
          id: string;
          nome: string;
          password: string;
          port: number;
          schedule_days_of_week: number[];
          schedule_enabled: boolean;
          schedule_frequency: string;
          schedule_interval_minutes: number;
          schedule_next_run_at: string | null;
          schedule_time: string;
          ssl_mode: string;
          tenant_id: string;
          username: string;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          database_name: string;
          host: string;
          id?: string;
          nome: string;
          password?: string;
          port?: number;
          schedule_days_of_week?: number[];
          schedule_enabled?: boolean;
          schedule_frequency?: string;
          schedule_interval_minutes?: number;
          schedule_next_run_at?: string | null;
          schedule_time?: string;
          ssl_mode?: string;
          tenant_id?: string;
          username: string;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          database_name?: string;
          host?: string;
          id?: string;
          nome?: string;
          password?: string;
          port?: number;
          schedule_days_of_week?: number[];
          schedule_enabled?: boolean;
          schedule_frequency?: string;
          schedule_interval_minutes?: number;
          schedule_next_run_at?: string | null;
          schedule_time?: string;
          ssl_mode?: string;
          tenant_id?: string;
          username?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'external_db_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      faixas_desconto: {
        Row: {
          id: string;
          percentual_desconto: number;
          politica_id: string;
          quantidade_maxima: number | null;
          quantidade_minima: number;
        };
        Insert: {
          id?: string;
          percentual_desconto?: number;
          politica_id: string;
          quantidade_maxima?: number | null;
          quantidade_minima?: number;
        };
        Update: {
          id?: string;
          percentual_desconto?: number;
          politica_id?: string;
          quantidade_maxima?: number | null;
          quantidade_minima?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'faixas_desconto_politica_id_fkey';
            columns: ['politica_id'];
            isOneToOne: false;
            referencedRelation: 'politicas_desconto';
            referencedColumns: ['id'];
          },
        ];
      };
      filiais: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          id: string;
          nome: string;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          id?: string;
          nome: string;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          id?: string;
          nome?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'filiais_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      flex_account: {
        Row: {
          created_at: string;
          current_balance: number;
          id: string;
          reference_month: string;
          tenant_id: string;
          updated_at: string;
          vendedor_id: VendedorId;
        };
        Insert: {
          created_at?: string;
          current_balance?: number;
          id?: string;
          reference_month?: string;
          tenant_id?: string;
          updated_at?: string;
          vendedor_id: VendedorId;
        };
        Update: {
          created_at?: string;
          current_balance?: number;
          id?: string;
          reference_month?: string;
          tenant_id?: string;
          updated_at?: string;
          vendedor_id?: VendedorId;
        };
        Relationships: [
          {
            foreignKeyName: 'flex_account_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_account_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      flex_distribution_config: {
        Row: {
          ativo: boolean;
          cargo: string;
          created_at: string;
          id: string;
          percentual: number;
          tenant_id: string;
          updated_at: string;
        };
        Insert: {
          ativo?: boolean;
          cargo: string;
          created_at?: string;
          id?: string;
          percentual?: number;
          tenant_id?: string;
          updated_at?: string;
        };
        Update: {
          ativo?: boolean;
          cargo?: string;
          created_at?: string;
          id?: string;
          percentual?: number;
          tenant_id?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'flex_distribution_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      flex_settings: {
        Row: {
          created_at: string;
          flex_allow_negative_balance: boolean | null;
          flex_allow_transfers: boolean | null;
          flex_apply_scope: string | null;
          flex_distribution_mode: string | null;
          flex_enabled: boolean | null;
          flex_exclude_items_with_commercial_policy: boolean | null;
          flex_generate_credit_above_base: boolean | null;
          flex_margin_percent: number | null;
          flex_month_carryover: boolean | null;
          flex_only_managers_transfer: boolean | null;
          flex_policy_types_excluded: string[] | null;
          id: string;
          tenant_id: string;
          updated_at: string;
        };
        Insert: {
          created_at?: string;
          flex_allow_negative_balance?: boolean | null;
          flex_allow_transfers?: boolean | null;
          flex_apply_scope?: string | null;
          flex_distribution_mode?: string | null;
          flex_enabled?: boolean | null;
          flex_exclude_items_with_commercial_policy?: boolean | null;
          flex_generate_credit_above_base?: boolean | null;
          flex_margin_percent?: number | null;
          flex_month_carryover?: boolean | null;
          flex_only_managers_transfer?: boolean | null;
          flex_policy_types_excluded?: string[] | null;
          id?: string;
          tenant_id?: string;
          updated_at?: string;
        };
        Update: {
          created_at?: string;
          flex_allow_negative_balance?: boolean | null;
          flex_allow_transfers?: boolean | null;
          flex_apply_scope?: string | null;
          flex_distribution_mode?: string | null;
          flex_enabled?: boolean | null;
          flex_exclude_items_with_commercial_policy?: boolean | null;
          flex_generate_credit_above_base?: boolean | null;
          flex_margin_percent?: number | null;
          flex_month_carryover?: boolean | null;
          flex_only_managers_transfer?: boolean | null;
          flex_policy_types_excluded?: string[] | null;
          id?: string;
          tenant_id?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'flex_settings_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: true;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      flex_transaction: {
        Row: {
          amount: number;
          applied_price: number | null;
          balance_after: number | null;
          balance_before: number | null;
          base_price: number | null;
          cliente_id: string | null;
          contraparte_vendedor_id: VendedorId | null;
          created_at: string;
          description: string | null;
          effective_at: string;
          flex_account_id: string | null;
          id: string;
          item_pedido_id: string | null;
          margin_percent: number | null;
          pedido_id: string | null;
          quantity: number | null;
          reference_month: string;
          tenant_id: string;
          transaction_type: string;
          vendedor_id: VendedorId;
        };
        Insert: {
          amount: number;
          applied_price?: number | null;
          balance_after?: number | null;
          balance_before?: number | null;
          base_price?: number | null;
          cliente_id?: string | null;
          contraparte_vendedor_id?: VendedorId | null;
          created_at?: string;
          description?: string | null;
          effective_at?: string;
          flex_account_id?: string | null;
          id?: string;
          item_pedido_id?: string | null;
          margin_percent?: number | null;
          pedido_id?: string | null;
          quantity?: number | null;
          reference_month: string;
          tenant_id?: string;
          transaction_type: string;
          vendedor_id: VendedorId;
        };
        Update: {
          amount?: number;
          applied_price?: number | null;
          balance_after?: number | null;
          balance_before?: number | null;
          base_price?: number | null;
          cliente_id?: string | null;
          contraparte_vendedor_id?: VendedorId | null;
          created_at?: string;
          description?: string | null;
          effective_at?: string;
          flex_account_id?: string | null;
          id?: string;
          item_pedido_id?: string | null;
          margin_percent?: number | null;
          pedido_id?: string | null;
          quantity?: number | null;
          reference_month?: string;
          tenant_id?: string;
          transaction_type?: string;
          vendedor_id?: VendedorId;
        };
        Relationships: [
          {
            foreignKeyName: 'flex_transaction_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_transaction_contraparte_vendedor_id_fkey';
            columns: ['contraparte_vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_transaction_flex_account_id_fkey';
            columns: ['flex_account_id'];
            isOneToOne: false;
            referencedRelation: 'flex_account';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_transaction_item_pedido_id_fkey';
            columns: ['item_pedido_id'];
            isOneToOne: false;
            referencedRelation: 'itens_pedido';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_transaction_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_transaction_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_transaction_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      flex_user_account: {
        Row: {
          created_at: string;
          current_balance: number;
          id: string;
          tenant_id: string;
          vendedor_id: VendedorId;
        };
        Insert: {
          created_at?: string;
          current_balance?: number;
          id?: string;
          tenant_id?: string;
          vendedor_id: VendedorId;
        };
        Update: {
          created_at?: string;
          current_balance?: number;
          id?: string;
          tenant_id?: string;
          vendedor_id?: VendedorId;
        };
        Relationships: [
          {
            foreignKeyName: 'flex_user_account_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_user_account_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      flex_user_month_close: {
        Row: {
          carried_over: boolean | null;
          closed_at: string | null;
          closed_by: string | null;
          closing_balance: number;
          created_at: string;
          flex_user_account_id: string | null;
          id: string;
          observacoes: string | null;
          opening_balance: number;
          reference_month: string;
          tenant_id: string;
          total_credits: number;
          total_transfers_in: number;
          total_transfers_out: number;
          vendedor_id: VendedorId;
        };
        Insert: {
          carried_over?: boolean | null;
          closed_at?: string | null;
          closed_by?: string | null;
          closing_balance?: number;
          created_at?: string;
          flex_user_account_id?: string | null;
          id?: string;
          observacoes?: string | null;
          opening_balance?: number;
          reference_month: string;
          tenant_id?: string;
          total_credits?: number;
          total_transfers_in?: number;
          total_transfers_out?: number;
          vendedor_id: VendedorId;
        };
        Update: {
          carried_over?: boolean | null;
          closed_at?: string | null;
          closed_by?: string | null;
          closing_balance?: number;
          created_at?: string;
          flex_user_account_id?: string | null;
          id?: string;
          observacoes?: string | null;
          opening_balance?: number;
          reference_month?: string;
          tenant_id?: string;
          total_credits?: number;
          total_transfers_in?: number;
          total_transfers_out?: number;
          vendedor_id?: VendedorId;
        };
        Relationships: [
          {
            foreignKeyName: 'flex_user_month_close_flex_user_account_id_fkey';
            columns: ['flex_user_account_id'];
            isOneToOne: false;
            referencedRelation: 'flex_user_account';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_user_month_close_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_user_month_close_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      flex_user_transaction: {
        Row: {
          amount: number;
          balance_after: number | null;
          balance_before: number | null;
          created_at: string;
          description: string | null;
          id: string;
          reference_month: string;
          tenant_id: string;
          transaction_type: string;
          vendedor_id: VendedorId;
        };
        Insert: {
          amount: number;
          balance_after?: number | null;
          balance_before?: number | null;
          created_at?: string;
          description?: string | null;
          id?: string;
          reference_month: string;
          tenant_id?: string;
          transaction_type: string;
          vendedor_id: VendedorId;
        };
        Update: {
          amount?: number;
          balance_after?: number | null;
          balance_before?: number | null;
          created_at?: string;
          description?: string | null;
          id?: string;
          reference_month?: string;
          tenant_id?: string;
          transaction_type?: string;
          vendedor_id?: VendedorId;
        };
        Relationships: [
          {
            foreignKeyName: 'flex_user_transaction_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'flex_user_transaction_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      forecast_results: {
        Row: {
          calculado_em: string;
          cliente_id: string | null;
          confianca: string | null;
          id: string;
          periodo_referencia: string;
          tenant_id: string;
          tendencia: string | null;
          valor_max: number | null;
          valor_min: number | null;
          valor_previsto: number;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          calculado_em?: string;
          cliente_id?: string | null;
          confianca?: string | null;
          id?: string;
          periodo_referencia: string;
          tenant_id?: string;
          tendencia?: string | null;
          valor_max?: number | null;
          valor_min?: number | null;
          valor_previsto: number;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          calculado_em?: string;
          cliente_id?: string | null;
          confianca?: string | null;
          id?: string;
          periodo_referencia?: string;
          tenant_id?: string;
          tendencia?: string | null;
          valor_max?: number | null;
          valor_min?: number | null;
          valor_previsto?: number;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'forecast_results_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'forecast_results_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'forecast_results_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      formas_pagamento: {
        Row: {
          ativo: boolean;
          campos_custom: Json | null;
          codigo: string;
          created_at: string;
          descricao: string;
          id: string;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo: string;
          created_at?: string;
          descricao: string;
          id?: string;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo?: string;
          created_at?: string;
          descricao?: string;
          id?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'formas_pagamento_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      grupos_perguntas: {
        Row: {
          ativo: boolean;
          codigo: string;
          id: string;
          nome: string;
          ordem: number;
          questionario_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          id?: string;
          nome: string;
          ordem?: number;
          questionario_id: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          id?: string;
          nome?: string;
          ordem?: number;
          questionario_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'grupos_perguntas_questionario_id_fkey';
            columns: ['questionario_id'];
            isOneToOne: false;
            referencedRelation: 'questionarios';
            referencedColumns: ['id'];
          },
        ];
      };
      grupos_produtos: {
        Row: {
          ativo: boolean;
          campos_custom: Json | null;
          codigo: string;
          created_at: string;
          descricao: string | null;
          id: string;
          nome: string;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo: string;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          nome: string;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo?: string;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          nome?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'grupos_produtos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      hierarquia_comercial: {
        Row: {
          ativo: boolean;
          created_at: string;
          data_fim: string | null;
          data_inicio: string;
          id: string;
          superior_id: VendedorId;
          tenant_id: string;
          tipo_vinculo: string;
          vendedor_id: VendedorId;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string;
          id?: string;
          superior_id: VendedorId;
          tenant_id?: string;
          tipo_vinculo?: string;
          vendedor_id: VendedorId;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string;
          id?: string;
          superior_id?: VendedorId;
          tenant_id?: string;
          tipo_vinculo?: string;
          vendedor_id?: VendedorId;
        };
        Relationships: [
          {
            foreignKeyName: 'hierarquia_comercial_superior_id_fkey';
            columns: ['superior_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'hierarquia_comercial_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'hierarquia_comercial_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      historico_aprovacoes: {
        Row: {
          acao: string;
          created_at: string;
          id: string;
          motivo: string | null;
          pedido_id: string;
          usuario_id: string | null;
          usuario_nome: string | null;
        };
        Insert: {
          acao: string;
          created_at?: string;
          id?: string;
          motivo?: string | null;
          pedido_id: string;
          usuario_id?: string | null;
          usuario_nome?: string | null;
        };
        Update: {
          acao?: string;
          created_at?: string;
          id?: string;
          motivo?: string | null;
          pedido_id?: string;
          usuario_id?: string | null;
          usuario_nome?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'historico_aprovacoes_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
        ];
      };
      impostos_produto: {
        Row: {
          cst_icms: string | null;
          dt_atualizacao: string | null;
          id: string;
          pc_aliq_icms_st: number | null;
          pc_icms_int: number | null;
          pc_ipi: number | null;
          pc_margem_va: number | null;
          produto_codigo: number;
          tenant_id: string;
          uf: string;
        };
        Insert: {
          cst_icms?: string | null;
          dt_atualizacao?: string | null;
          id?: string;
          pc_aliq_icms_st?: number | null;
          pc_icms_int?: number | null;
          pc_ipi?: number | null;
          pc_margem_va?: number | null;
          produto_codigo: number;
          tenant_id?: string;
          uf: string;
        };
        Update: {
          cst_icms?: string | null;
          dt_atualizacao?: string | null;
          id?: string;
          pc_aliq_icms_st?: number | null;
          pc_icms_int?: number | null;
          pc_ipi?: number | null;
          pc_margem_va?: number | null;
          produto_codigo?: number;
          tenant_id?: string;
          uf?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'impostos_produto_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      intelligence_config: {
        Row: {
          acoes_automaticas: boolean;
          clusterizacao_ativa: boolean;
          evento_churn_dias_inativo: number;
          evento_crescimento_threshold: number;
          evento_desconto_threshold: number;
          evento_queda_threshold: number;
          eventos_ativos: boolean;
          forecast_ativo: boolean;
          forecast_horizonte_meses: number;
          id: string;
          modulo_ativo: boolean;
          notificar_eventos_criticos: boolean;
          tenant_id: string;
        };
        Insert: {
          acoes_automaticas?: boolean;
          clusterizacao_ativa?: boolean;
          evento_churn_dias_inativo?: number;
          evento_crescimento_threshold?: number;
          evento_desconto_threshold?: number;
          evento_queda_threshold?: number;
          eventos_ativos?: boolean;
          forecast_ativo?: boolean;
          forecast_horizonte_meses?: number;
          id?: string;
          modulo_ativo?: boolean;
          notificar_eventos_criticos?: boolean;
          tenant_id?: string;
        };
        Update: {
          acoes_automaticas?: boolean;
          clusterizacao_ativa?: boolean;
          evento_churn_dias_inativo?: number;
          evento_crescimento_threshold?: number;
          evento_desconto_threshold?: number;
          evento_queda_threshold?: number;
          eventos_ativos?: boolean;
          forecast_ativo?: boolean;
          forecast_horizonte_meses?: number;
          id?: string;
          modulo_ativo?: boolean;
          notificar_eventos_criticos?: boolean;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'intelligence_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: true;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      itens_pedido: {
        Row: {
          aceitou_sugestao: boolean | null;
          campanha_id: number | null;
          campanha_operacao: string | null;
          combo_codigo: string | null;
          combo_grupo_aplicado: boolean;
          combo_grupo_id: string | null;
          combo_id: string | null;
          combo_mix_bonus_id: string | null;
          combo_nome: string | null;
          combo_quantidade: number | null;
          created_at: string;
          fator_conversao: number;
          id: string;
          is_bonificado: boolean;
          pedido_id: string;
          percentual_desconto: number | null;
          percentual_flexibilidade: number | null;
          preco_referencia: number | null;
          preco_unitario: number;
          produto_codigo: string | null;
          produto_id: string | null;
          quantidade: number;
          quantidade_sugerida: number | null;
          suggestion_run_id: string | null;
          tenant_id: string;
          unidade_id: string | null;
          valor_ipi: number | null;
          valor_st: number | null;
          valor_total: number | null;
        };
        Insert: {
          aceitou_sugestao?: boolean | null;
          campanha_id?: number | null;
          campanha_operacao?: string | null;
          combo_codigo?: string | null;
          combo_grupo_aplicado?: boolean;
          combo_grupo_id?: string | null;
          combo_id?: string | null;
          combo_mix_bonus_id?: string | null;
          combo_nome?: string | null;
          combo_quantidade?: number | null;
          created_at?: string;
          fator_conversao?: number;
          id?: string;
          is_bonificado?: boolean;
          pedido_id: string;
          percentual_desconto?: number | null;
          percentual_flexibilidade?: number | null;
          preco_referencia?: number | null;
          preco_unitario?: number;
          produto_codigo?: string | null;
          produto_id?: string | null;
          quantidade: number;
          quantidade_sugerida?: number | null;
          suggestion_run_id?: string | null;
          tenant_id?: string;
          unidade_id?: string | null;
          valor_ipi?: number | null;
          valor_st?: number | null;
          valor_total?: number | null;
        };
        Update: {
          aceitou_sugestao?: boolean | null;
          campanha_id?: number | null;
          campanha_operacao?: string | null;
          combo_codigo?: string | null;
          combo_grupo_aplicado?: boolean;
          combo_grupo_id?: string | null;
          combo_id?: string | null;
          combo_mix_bonus_id?: string | null;
          combo_nome?: string | null;
          combo_quantidade?: number | null;
          created_at?: string;
          fator_conversao?: number;
          id?: string;
          is_bonificado?: boolean;
          pedido_id?: string;
          percentual_desconto?: number | null;
          percentual_flexibilidade?: number | null;
          preco_referencia?: number | null;
          preco_unitario?: number;
          produto_codigo?: string | null;
          produto_id?: string | null;
          quantidade?: number;
          quantidade_sugerida?: number | null;
          suggestion_run_id?: string | null;
          tenant_id?: string;
          unidade_id?: string | null;
          valor_ipi?: number | null;
          valor_st?: number | null;
          valor_total?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'itens_pedido_combo_grupo_id_fkey';
            columns: ['combo_grupo_id'];
            isOneToOne: false;
            referencedRelation: 'combos_grupo';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'itens_pedido_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'itens_pedido_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'itens_pedido_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'itens_pedido_unidade_id_fkey';
            columns: ['unidade_id'];
            isOneToOne: false;
            referencedRelation: 'unidades_medida';
            referencedColumns: ['id'];
          },
        ];
      };
      lead_execucao_interacoes: {
        Row: {
          canal: string;
          created_at: string;
          etapa_id: string | null;
          execucao_id: string;
          id: string;
          proximo_passo: string | null;
          retorno_cliente: string;
        };
        Insert: {
          canal: string;
          created_at?: string;
          etapa_id?: string | null;
          execucao_id: string;
          id?: string;
          proximo_passo?: string | null;
          retorno_cliente: string;
        };
        Update: {
          canal?: string;
          created_at?: string;
          etapa_id?: string | null;
          execucao_id?: string;
          id?: string;
          proximo_passo?: string | null;
          retorno_cliente?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'lead_execucao_interacoes_etapa_id_fkey';
            columns: ['etapa_id'];
            isOneToOne: false;
            referencedRelation: 'playbook_etapas';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'lead_execucao_interacoes_execucao_id_fkey';
            columns: ['execucao_id'];
            isOneToOne: false;
            referencedRelation: 'lead_execucoes';
            referencedColumns: ['id'];
          },
        ];
      };
      lead_execucao_objecoes: {
        Row: {
          created_at: string;
          execucao_id: string;
          id: string;
          objecao_id: string;
          tenant_id: string;
        };
        Insert: {
          created_at?: string;
          execucao_id: string;
          id?: string;
          objecao_id: string;
          tenant_id?: string;
        };
        Update: {
          created_at?: string;
          execucao_id?: string;
          id?: string;
          objecao_id?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'lead_execucao_objecoes_execucao_id_fkey';
            columns: ['execucao_id'];
            isOneToOne: false;
            referencedRelation: 'lead_execucoes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'lead_execucao_objecoes_objecao_id_fkey';
            columns: ['objecao_id'];
            isOneToOne: false;
            referencedRelation: 'playbook_objecoes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'lead_execucao_objecoes_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      lead_execucoes: {
        Row: {
          assunto: string;
          cliente_id: string | null;
          completed_at: string | null;
          created_at: string;
          etapa_atual: number;
          id: string;
          lead_id: string | null;
          motivo_perda: string | null;
          playbook_id: string;
          recommend_action_id: string | null;
          resultado: string | null;
          status: string;
          tenant_id: string;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          assunto?: string;
          cliente_id?: string | null;
          completed_at?: string | null;
          created_at?: string;
          etapa_atual?: number;
          id?: string;
          lead_id?: string | null;
          motivo_perda?: string | null;
          playbook_id: string;
          recommend_action_id?: string | null;
          resultado?: string | null;
          status?: string;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          assunto?: string;
          cliente_id?: string | null;
          completed_at?: string | null;
          created_at?: string;
          etapa_atual?: number;
          id?: string;
          lead_id?: string | null;
          motivo_perda?: string | null;
          playbook_id?: string;
          recommend_action_id?: string | null;
          resultado?: string | null;
          status?: string;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'lead_execucoes_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'lead_execucoes_lead_id_fkey';
            columns: ['lead_id'];
            isOneToOne: false;
            referencedRelation: 'crm_leads';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'lead_execucoes_playbook_id_fkey';
            columns: ['playbook_id'];
            isOneToOne: false;
            referencedRelation: 'playbooks';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'lead_execucoes_recommend_action_id_fkey';
            columns: ['recommend_action_id'];
            isOneToOne: false;
            referencedRelation: 'recommend_actions';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'lead_execucoes_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'lead_execucoes_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      linhas_produto: {
        Row: {
          ativo: boolean;
          codigo: string;
          cor: string | null;
          created_at: string;
          icone: string | null;
          id: string;
          nome: string;
          ordem: number;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          cor?: string | null;
          created_at?: string;
          icone?: string | null;
          id?: string;
          nome: string;
          ordem?: number;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          cor?: string | null;
          created_at?: string;
          icone?: string | null;
          id?: string;
          nome?: string;
          ordem?: number;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'linhas_produto_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      metas_produtos: {
        Row: {
          ano: number;
          created_at: string;
          id: string;
          mes: number;
          produto_id: string;
          quantidade_meta: number;
          tenant_id: string;
          vendedor_id: LoginId;
        };
        Insert: {
          ano: number;
          created_at?: string;
          id?: string;
          mes: number;
          produto_id: string;
          quantidade_meta?: number;
          tenant_id?: string;
          vendedor_id: LoginId;
        };
        Update: {
          ano?: number;
          created_at?: string;
          id?: string;
          mes?: number;
          produto_id?: string;
          quantidade_meta?: number;
          tenant_id?: string;
          vendedor_id?: LoginId;
        };
        Relationships: [
          {
            foreignKeyName: 'metas_produtos_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'metas_produtos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      metas_vendas: {
        Row: {
          ano: number;
          created_at: string;
          id: string;
          mes: number;
          tenant_id: string;
          valor_meta: number;
          vendedor_id: LoginId;
        };
        Insert: {
          ano: number;
          created_at?: string;
          id?: string;
          mes: number;
          tenant_id?: string;
          valor_meta?: number;
          vendedor_id: LoginId;
        };
        Update: {
          ano?: number;
          created_at?: string;
          id?: string;
          mes?: number;
          tenant_id?: string;
          valor_meta?: number;
          vendedor_id?: LoginId;
        };
        Relationships: [
          {
            foreignKeyName: 'metas_vendas_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      mix_comercial_config: {
        Row: {
          created_at: string;
          id: string;
          linha_produto_id: string;
          percentual_maximo: number;
          percentual_minimo: number;
          tenant_id: string;
        };
        Insert: {
          created_at?: string;
          id?: string;
          linha_produto_id: string;
          percentual_maximo?: number;
          percentual_minimo?: number;
          tenant_id?: string;
        };
        Update: {
          created_at?: string;
          id?: string;
          linha_produto_id?: string;
          percentual_maximo?: number;
          percentual_minimo?: number;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'mix_comercial_config_linha_produto_id_fkey';
            columns: ['linha_produto_id'];
            isOneToOne: true;
            referencedRelation: 'linhas_produto';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'mix_comercial_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      mix_ideal_config: {
        Row: {
          ativo: boolean;
          created_at: string;
          dias_sem_compra_alerta: number;
          id: string;
          limite_sugestoes: number;
          modo: string;
          percentual_acrescimo_volume: number | null;
          periodo_analise_dias: number;
          peso_cross_sell: number;
          peso_historico: number;
          peso_similares: number;
          quantidade_minima_sugestao: number | null;
          tenant_id: string;
          tipo_cliente_id: string;
          usar_ticket_medio: boolean | null;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          dias_sem_compra_alerta?: number;
          id?: string;
          limite_sugestoes?: number;
          modo?: string;
          percentual_acrescimo_volume?: number | null;
          periodo_analise_dias?: number;
          peso_cross_sell?: number;
          peso_historico?: number;
          peso_similares?: number;
          quantidade_minima_sugestao?: number | null;
          tenant_id?: string;
          tipo_cliente_id: string;
          usar_ticket_medio?: boolean | null;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          dias_sem_compra_alerta?: number;
          id?: string;
          limite_sugestoes?: number;
          modo?: string;
          percentual_acrescimo_volume?: number | null;
          periodo_analise_dias?: number;
          peso_cross_sell?: number;
          peso_historico?: number;
          peso_similares?: number;
          quantidade_minima_sugestao?: number | null;
          tenant_id?: string;
          tipo_cliente_id?: string;
          usar_ticket_medio?: boolean | null;
        };
        Relationships: [
          {
            foreignKeyName: 'mix_ideal_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'mix_ideal_config_tipo_cliente_id_fkey';
            columns: ['tipo_cliente_id'];
            isOneToOne: true;
            referencedRelation: 'tipos_cliente';
            referencedColumns: ['id'];
          },
        ];
      };
      mix_ideal_produtos: {
        Row: {
          ativo: boolean;
          created_at: string;
          id: string;
          motivo: string | null;
          prioridade: number;
          produto_id: string;
          quantidade_sugerida: number | null;
          tenant_id: string;
          tipo_cliente_id: string;
          tipo_item: string;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          motivo?: string | null;
          prioridade?: number;
          produto_id: string;
          quantidade_sugerida?: number | null;
          tenant_id?: string;
          tipo_cliente_id: string;
          tipo_item?: string;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          motivo?: string | null;
          prioridade?: number;
          produto_id?: string;
          quantidade_sugerida?: number | null;
          tenant_id?: string;
          tipo_cliente_id?: string;
          tipo_item?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'mix_ideal_produtos_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'mix_ideal_produtos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'mix_ideal_produtos_tipo_cliente_id_fkey';
            columns: ['tipo_cliente_id'];
            isOneToOne: false;
            referencedRelation: 'tipos_cliente';
            referencedColumns: ['id'];
          },
        ];
      };
      mix_ideal_tipo_cliente: {
        Row: {
          ativo: boolean;
          created_at: string;
          id: string;
          linha_produto_id: string | null;
          percentual_ideal: number | null;
          prioridade: number;
          produto_id: string | null;
          quantidade_sugerida: number | null;
          tenant_id: string;
          tipo_cliente_id: string;
          tipo_item: string;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          linha_produto_id?: string | null;
          percentual_ideal?: number | null;
          prioridade?: number;
          produto_id?: string | null;
          quantidade_sugerida?: number | null;
          tenant_id?: string;
          tipo_cliente_id: string;
          tipo_item?: string;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          linha_produto_id?: string | null;
          percentual_ideal?: number | null;
          prioridade?: number;
          produto_id?: string | null;
          quantidade_sugerida?: number | null;
          tenant_id?: string;
          tipo_cliente_id?: string;
          tipo_item?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'mix_ideal_tipo_cliente_linha_produto_id_fkey';
            columns: ['linha_produto_id'];
            isOneToOne: false;
            referencedRelation: 'linhas_produto';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'mix_ideal_tipo_cliente_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'mix_ideal_tipo_cliente_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'mix_ideal_tipo_cliente_tipo_cliente_id_fkey';
            columns: ['tipo_cliente_id'];
            isOneToOne: false;
            referencedRelation: 'tipos_cliente';
            referencedColumns: ['id'];
          },
        ];
      };
      ml_models: {
        Row: {
          id: string;
          modo: string;
          peso_ml: number;
          tenant_id: string;
          threshold: number;
          tipo: string;
          treinado_em: string | null;
          versao: string | null;
        };
        Insert: {
          id?: string;
          modo?: string;
          peso_ml?: number;
          tenant_id?: string;
          threshold?: number;
          tipo: string;
          treinado_em?: string | null;
          versao?: string | null;
        };
        Update: {
          id?: string;
          modo?: string;
          peso_ml?: number;
          tenant_id?: string;
          threshold?: number;
          tipo?: string;
          treinado_em?: string | null;
          versao?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'ml_models_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      ml_training_runs: {
        Row: {
          id: string;
          iniciado_em: string;
          status: string;
          tenant_id: string;
          tipo: string;
        };
        Insert: {
          id?: string;
          iniciado_em?: string;
          status: string;
          tenant_id?: string;
          tipo: string;
        };
        Update: {
          id?: string;
          iniciado_em?: string;
          status?: string;
          tenant_id?: string;
          tipo?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'ml_training_runs_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      movimentacoes_estoque: {
        Row: {
          created_at: string;
          created_by: string | null;
          id: string;
          observacao: string | null;
          pedido_id: string | null;
          produto_codigo: string | null;
          produto_id: string;
          quantidade: number;
          quantidade_anterior: number | null;
          quantidade_posterior: number | null;
          tenant_id: string;
          tipo: string;
        };
        Insert: {
          created_at?: string;
          created_by?: string | null;
          id?: string;
          observacao?: string | null;
          pedido_id?: string | null;
          produto_codigo?: string | null;
          produto_id: string;
          quantidade: number;
          quantidade_anterior?: number | null;
          quantidade_posterior?: number | null;
          tenant_id?: string;
          tipo: string;
        };
        Update: {
          created_at?: string;
          created_by?: string | null;
          id?: string;
          observacao?: string | null;
          pedido_id?: string | null;
          produto_codigo?: string | null;
          produto_id?: string;
          quantidade?: number;
          quantidade_anterior?: number | null;
          quantidade_posterior?: number | null;
          tenant_id?: string;
          tipo?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'movimentacoes_estoque_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'movimentacoes_estoque_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'movimentacoes_estoque_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      notificacoes: {
        Row: {
          created_at: string;
          id: string;
          lida: boolean;
          mensagem: string | null;
          tenant_id: string;
          tipo: string | null;
          titulo: string;
          usuario_id: string;
        };
        Insert: {
          created_at?: string;
          id?: string;
          lida?: boolean;
          mensagem?: string | null;
          tenant_id?: string;
          tipo?: string | null;
          titulo: string;
          usuario_id: string;
        };
        Update: {
          created_at?: string;
          id?: string;
          lida?: boolean;
          mensagem?: string | null;
          tenant_id?: string;
          tipo?: string | null;
          titulo?: string;
          usuario_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'notificacoes_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      offline_sync_reports: {
        Row: {
          app_version: string | null;
          created_at: string;
          finished_at: string | null;
          id: string;
          started_at: string | null;
          status: string | null;
          steps: Json | null;
          tenant_id: string;
          total_ms: number | null;
          user_agent: string | null;
          user_id: string;
          vendedor_codigo: string | null;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          app_version?: string | null;
          created_at?: string;
          finished_at?: string | null;
          id?: string;
          started_at?: string | null;
          status?: string | null;
          steps?: Json | null;
          tenant_id?: string;
          total_ms?: number | null;
          user_agent?: string | null;
          user_id?: string;
          vendedor_codigo?: string | null;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          app_version?: string | null;
          created_at?: string;
          finished_at?: string | null;
          id?: string;
          started_at?: string | null;
          status?: string | null;
          steps?: Json | null;
          tenant_id?: string;
          total_ms?: number | null;
          user_agent?: string | null;
          user_id?: string;
          vendedor_codigo?: string | null;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'offline_sync_reports_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'offline_sync_reports_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      operacoes: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          descricao: string;
          id: string;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          descricao: string;
          id?: string;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          descricao?: string;
          id?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'operacoes_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      operacoes_promotor: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          descricao: string;
          id: string;
          ordem: number;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          descricao: string;
          id?: string;
          ordem?: number;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          descricao?: string;
          id?: string;
          ordem?: number;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'operacoes_promotor_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pedido_historico: {
        Row: {
          cliente: string | null;
          cliente_id: string | null;
          created_at: string;
          data: string | null;
          data_pedido: string | null;
          datapedido: string | null;
          id: string;
          pedido: number | null;
          pedido_id: string | null;
          produto: string | null;
          produto_codigo: string | null;
          produto_id: string | null;
          produto_nome: string | null;
          quantidade: number | null;
          situacao: string | null;
          tenant_id: string;
          valortotal: number | null;
        };
        Insert: {
          cliente?: string | null;
          cliente_id?: string | null;
          created_at?: string;
          data?: string | null;
          data_pedido?: string | null;
          datapedido?: string | null;
          id?: string;
          pedido?: number | null;
          pedido_id?: string | null;
          produto?: string | null;
          produto_codigo?: string | null;
          produto_id?: string | null;
          produto_nome?: string | null;
          quantidade?: number | null;
          situacao?: string | null;
          tenant_id?: string;
          valortotal?: number | null;
        };
        Update: {
          cliente?: string | null;
          cliente_id?: string | null;
          created_at?: string;
          data?: string | null;
          data_pedido?: string | null;
          datapedido?: string | null;
          id?: string;
          pedido?: number | null;
          pedido_id?: string | null;
          produto?: string | null;
          produto_codigo?: string | null;
          produto_id?: string | null;
          produto_nome?: string | null;
          quantidade?: number | null;
          situacao?: string | null;
          tenant_id?: string;
          valortotal?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'pedido_historico_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedido_historico_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedido_historico_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedido_historico_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pedido_mix_score: {
        Row: {
          created_at: string;
          id: string;
          pedido_id: string;
          percentual_mix: number;
          status: string;
          tenant_id: string;
        };
        Insert: {
          created_at?: string;
          id?: string;
          pedido_id: string;
          percentual_mix?: number;
          status: string;
          tenant_id?: string;
        };
        Update: {
          created_at?: string;
          id?: string;
          pedido_id?: string;
          percentual_mix?: number;
          status?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'pedido_mix_score_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedido_mix_score_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pedidos: {
        Row: {
          aprovado_por: string | null;
          campos_custom: Json | null;
          cancelado_por: string | null;
          cliente_codigo: string | null;
          cliente_id: string | null;
          condicao_pagamento_id: string | null;
          created_at: string;
          data_aprovacao: string | null;
          data_cancelamento: string | null;
          data_entrega: string | null;
          data_pedido: string;
          digitado_por_user_id: string | null;
          enviado_erp_em: string | null;
          envio_erp_desde: string | null;
          filial_id: string | null;
          forma_pagamento_id: string | null;
          id: string;
          idempotency_key: string | null;
          latitude: number | null;
          longitude: number | null;
          motivo_aprovacao: string | null;
          motivo_cancelamento: string | null;
          motivos_espera: string[] | null;
          numero: string;
          numero_pedido_erp: string | null;
          observacoes: string | null;
          operacao_id: string | null;
          ordem_compra: string | null;
          origem: string | null;
          recommend_action_id: string | null;
          requer_aprovacao_preco: boolean;
          situacao_codigo: number | null;
          status: string;
          tabela_preco_id: string | null;
          tenant_id: string;
          updated_at: string;
          valor_bonificacao: number | null;
          valor_ipi: number | null;
          valor_st: number | null;
          valor_total: number;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          aprovado_por?: string | null;
          campos_custom?: Json | null;
          cancelado_por?: string | null;
          cliente_codigo?: string | null;
          cliente_id?: string | null;
          condicao_pagamento_id?: string | null;
          created_at?: string;
          data_aprovacao?: string | null;
          data_cancelamento?: string | null;
          data_entrega?: string | null;
          data_pedido?: string;
          digitado_por_user_id?: string | null;
          enviado_erp_em?: string | null;
          envio_erp_desde?: string | null;
          filial_id?: string | null;
          forma_pagamento_id?: string | null;
          id?: string;
          idempotency_key?: string | null;
          latitude?: number | null;
          longitude?: number | null;
          motivo_aprovacao?: string | null;
          motivo_cancelamento?: string | null;
          motivos_espera?: string[] | null;
          numero?: string;
          numero_pedido_erp?: string | null;
          observacoes?: string | null;
          operacao_id?: string | null;
          ordem_compra?: string | null;
          origem?: string | null;
          recommend_action_id?: string | null;
          requer_aprovacao_preco?: boolean;
          situacao_codigo?: number | null;
          status?: string;
          tabela_preco_id?: string | null;
          tenant_id?: string;
          updated_at?: string;
          valor_bonificacao?: number | null;
          valor_ipi?: number | null;
          valor_st?: number | null;
          valor_total?: number;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          aprovado_por?: string | null;
          campos_custom?: Json | null;
          cancelado_por?: string | null;
          cliente_codigo?: string | null;
          cliente_id?: string | null;
          condicao_pagamento_id?: string | null;
          created_at?: string;
          data_aprovacao?: string | null;
          data_cancelamento?: string | null;
          data_entrega?: string | null;
          data_pedido?: string;
          digitado_por_user_id?: string | null;
          enviado_erp_em?: string | null;
          envio_erp_desde?: string | null;
          filial_id?: string | null;
          forma_pagamento_id?: string | null;
          id?: string;
          idempotency_key?: string | null;
          latitude?: number | null;
          longitude?: number | null;
          motivo_aprovacao?: string | null;
          motivo_cancelamento?: string | null;
          motivos_espera?: string[] | null;
          numero?: string;
          numero_pedido_erp?: string | null;
          observacoes?: string | null;
          operacao_id?: string | null;
          ordem_compra?: string | null;
          origem?: string | null;
          recommend_action_id?: string | null;
          requer_aprovacao_preco?: boolean;
          situacao_codigo?: number | null;
          status?: string;
          tabela_preco_id?: string | null;
          tenant_id?: string;
          updated_at?: string;
          valor_bonificacao?: number | null;
          valor_ipi?: number | null;
          valor_st?: number | null;
          valor_total?: number;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'pedidos_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedidos_condicao_pagamento_id_fkey';
            columns: ['condicao_pagamento_id'];
            isOneToOne: false;
            referencedRelation: 'condicoes_pagamento';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedidos_filial_id_fkey';
            columns: ['filial_id'];
            isOneToOne: false;
            referencedRelation: 'filiais';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedidos_forma_pagamento_id_fkey';
            columns: ['forma_pagamento_id'];
            isOneToOne: false;
            referencedRelation: 'formas_pagamento';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedidos_operacao_id_fkey';
            columns: ['operacao_id'];
            isOneToOne: false;
            referencedRelation: 'operacoes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedidos_recommend_action_id_fkey';
            columns: ['recommend_action_id'];
            isOneToOne: false;
            referencedRelation: 'recommend_actions';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedidos_tabela_preco_id_fkey';
            columns: ['tabela_preco_id'];
            isOneToOne: false;
            referencedRelation: 'tabelas_preco';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedidos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pedidos_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      perguntas: {
        Row: {
          ativo: boolean;
          configuracao: Json | null;
          created_at: string;
          grupo_id: string;
          id: string;
          obrigatoria: boolean;
          opcoes: Json | null;
          ordem: number;
          texto: string;
          tipo_resposta: string;
        };
        Insert: {
          ativo?: boolean;
          configuracao?: Json | null;
          created_at?: string;
          grupo_id: string;
          id?: string;
          obrigatoria?: boolean;
          opcoes?: Json | null;
          ordem?: number;
          texto: string;
          tipo_resposta: string;
        };
        Update: {
          ativo?: boolean;
          configuracao?: Json | null;
          created_at?: string;
          grupo_id?: string;
          id?: string;
          obrigatoria?: boolean;
          opcoes?: Json | null;
          ordem?: number;
          texto?: string;
          tipo_resposta?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'perguntas_grupo_id_fkey';
            columns: ['grupo_id'];
            isOneToOne: false;
            referencedRelation: 'grupos_perguntas';
            referencedColumns: ['id'];
          },
        ];
      };
      playbook_etapas: {
        Row: {
          id: string;
          instrucoes: string | null;
          obrigatoria: boolean;
          ordem: number;
          playbook_id: string;
          titulo: string;
        };
        Insert: {
          id?: string;
          instrucoes?: string | null;
          obrigatoria?: boolean;
          ordem: number;
          playbook_id: string;
          titulo: string;
        };
        Update: {
          id?: string;
          instrucoes?: string | null;
          obrigatoria?: boolean;
          ordem?: number;
          playbook_id?: string;
          titulo?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'playbook_etapas_playbook_id_fkey';
            columns: ['playbook_id'];
            isOneToOne: false;
            referencedRelation: 'playbooks';
            referencedColumns: ['id'];
          },
        ];
      };
      playbook_objecoes: {
        Row: {
          id: string;
          objecao: string;
          playbook_id: string;
          resposta_sugerida: string;
        };
        Insert: {
          id?: string;
          objecao: string;
          playbook_id: string;
          resposta_sugerida: string;
        };
        Update: {
          id?: string;
          objecao?: string;
          playbook_id?: string;
          resposta_sugerida?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'playbook_objecoes_playbook_id_fkey';
            columns: ['playbook_id'];
            isOneToOne: false;
            referencedRelation: 'playbooks';
            referencedColumns: ['id'];
          },
        ];
      };
      playbook_regras: {
        Row: {
          criterio: string;
          id: string;
          operador: string;
          playbook_id: string;
          valor: string;
        };
        Insert: {
          criterio: string;
          id?: string;
          operador: string;
          playbook_id: string;
          valor: string;
        };
        Update: {
          criterio?: string;
          id?: string;
          operador?: string;
          playbook_id?: string;
          valor?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'playbook_regras_playbook_id_fkey';
            columns: ['playbook_id'];
            isOneToOne: false;
            referencedRelation: 'playbooks';
            referencedColumns: ['id'];
          },
        ];
      };
      playbook_scripts: {
        Row: {
          id: string;
          playbook_id: string;
          texto_base: string;
          tipo_script: string;
        };
        Insert: {
          id?: string;
          playbook_id: string;
          texto_base: string;
          tipo_script: string;
        };
        Update: {
          id?: string;
          playbook_id?: string;
          texto_base?: string;
          tipo_script?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'playbook_scripts_playbook_id_fkey';
            columns: ['playbook_id'];
            isOneToOne: false;
            referencedRelation: 'playbooks';
            referencedColumns: ['id'];
          },
        ];
      };
      playbooks: {
        Row: {
          ativo: boolean;
          categoria: string;
          created_at: string;
          descricao: string | null;
          id: string;
          nome: string;
          objetivo: string | null;
          prioridade: string;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          categoria: string;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          nome: string;
          objetivo?: string | null;
          prioridade?: string;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          categoria?: string;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          nome?: string;
          objetivo?: string | null;
          prioridade?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'playbooks_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      politicas_desconto: {
        Row: {
          ativo: boolean;
          cliente_id: string | null;
          created_at: string;
          data_fim: string | null;
          data_inicio: string | null;
          descricao: string | null;
          grupo_id: string | null;
          id: string;
          nome: string;
          permitir_desconto_b2b: boolean;
          prioridade: number | null;
          produto_id: string | null;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          cliente_id?: string | null;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string | null;
          descricao?: string | null;
          grupo_id?: string | null;
          id?: string;
          nome: string;
          permitir_desconto_b2b?: boolean;
          prioridade?: number | null;
          produto_id?: string | null;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          cliente_id?: string | null;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string | null;
          descricao?: string | null;
          grupo_id?: string | null;
          id?: string;
          nome?: string;
          permitir_desconto_b2b?: boolean;
          prioridade?: number | null;
          produto_id?: string | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'politicas_desconto_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'politicas_desconto_grupo_id_fkey';
            columns: ['grupo_id'];
            isOneToOne: false;
            referencedRelation: 'grupos_produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'politicas_desconto_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'politicas_desconto_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      precos_produto: {
        Row: {
          id: string;
          margem: number | null;
          preco: number | null;
          produto_codigo: string | null;
          produto_id: string;
          tabela_preco_codigo: string | null;
          tabela_preco_id: string;
          tenant_id: string;
          tolerancia_abaixo: number | null;
          tolerancia_acima: number | null;
        };
        Insert: {
          id?: string;
          margem?: number | null;
          preco?: number | null;
          produto_codigo?: string | null;
          produto_id: string;
          tabela_preco_codigo?: string | null;
          tabela_preco_id: string;
          tenant_id?: string;
          tolerancia_abaixo?: number | null;
          tolerancia_acima?: number | null;
        };
        Update: {
          id?: string;
          margem?: number | null;
          preco?: number | null;
          produto_codigo?: string | null;
          produto_id?: string;
          tabela_preco_codigo?: string | null;
          tabela_preco_id?: string;
          tenant_id?: string;
          tolerancia_abaixo?: number | null;
          tolerancia_acima?: number | null;
        };
        Relationships: [
          {
            foreignKeyName: 'precos_produto_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'precos_produto_tabela_preco_id_fkey';
            columns: ['tabela_preco_id'];
            isOneToOne: false;
            referencedRelation: 'tabelas_preco';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'precos_produto_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pricing_aprovacoes: {
        Row: {
          aprovado_em: string | null;
          aprovado_por: string | null;
          created_at: string;
          dados_antes: Json | null;
          dados_depois: Json | null;
          id: string;
          justificativa: string | null;
          motivo_rejeicao: string | null;
          referencia_id: string;
          referencia_tipo: string | null;
          solicitado_em: string;
          solicitado_por: string | null;
          status: string;
          tenant_id: string;
          tipo: string;
          updated_at: string;
        };
        Insert: {
          aprovado_em?: string | null;
          aprovado_por?: string | null;
          created_at?: string;
          dados_antes?: Json | null;
          dados_depois?: Json | null;
          id?: string;
          justificativa?: string | null;
          motivo_rejeicao?: string | null;
          referencia_id: string;
          referencia_tipo?: string | null;
          solicitado_em?: string;
          solicitado_por?: string | null;
          status?: string;
          tenant_id?: string;
          tipo: string;
          updated_at?: string;
        };
        Update: {
          aprovado_em?: string | null;
          aprovado_por?: string | null;
          created_at?: string;
          dados_antes?: Json | null;
          dados_depois?: Json | null;
          id?: string;
          justificativa?: string | null;
          motivo_rejeicao?: string | null;
          referencia_id?: string;
          referencia_tipo?: string | null;
          solicitado_em?: string;
          solicitado_por?: string | null;
          status?: string;
          tenant_id?: string;
          tipo?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'pricing_aprovacoes_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pricing_ctu_snapshot: {
        Row: {
          ativo: boolean;
          clu: number | null;
          cmu: number | null;
          created_at: string;
          csu: number | null;
          ctu: number;
          custo_estoque: number | null;
          custo_perda: number | null;
          custo_prazo: number | null;
          data_calculo: string;
          id: string;
          produto_id: string;
          tenant_id: string;
          updated_at: string;
        };
        Insert: {
          ativo?: boolean;
          clu?: number | null;
          cmu?: number | null;
          created_at?: string;
          csu?: number | null;
          ctu: number;
          custo_estoque?: number | null;
          custo_perda?: number | null;
          custo_prazo?: number | null;
          data_calculo?: string;
          id?: string;
          produto_id: string;
          tenant_id?: string;
          updated_at?: string;
        };
        Update: {
          ativo?: boolean;
          clu?: number | null;
          cmu?: number | null;
          created_at?: string;
          csu?: number | null;
          ctu?: number;
          custo_estoque?: number | null;
          custo_perda?: number | null;
          custo_prazo?: number | null;
          data_calculo?: string;
          id?: string;
          produto_id?: string;
          tenant_id?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'pricing_ctu_snapshot_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pricing_ctu_snapshot_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pricing_politica_comercial: {
        Row: {
          ativo: boolean;
          comissao_pct: number;
          created_at: string;
          desconto_max_com_aprovacao_pct: number;
          desconto_max_sem_aprovacao_pct: number;
          id: string;
          mc_alvo_pct: number;
          mc_min_pct: number;
          nome: string;
          rebate_pct: number;
          tenant_id: string;
          updated_at: string;
          verba_pct: number;
        };
        Insert: {
          ativo?: boolean;
          comissao_pct?: number;
          created_at?: string;
          desconto_max_com_aprovacao_pct?: number;
          desconto_max_sem_aprovacao_pct?: number;
          id?: string;
          mc_alvo_pct?: number;
          mc_min_pct?: number;
          nome: string;
          rebate_pct?: number;
          tenant_id?: string;
          updated_at?: string;
          verba_pct?: number;
        };
        Update: {
          ativo?: boolean;
          comissao_pct?: number;
          created_at?: string;
          desconto_max_com_aprovacao_pct?: number;
          desconto_max_sem_aprovacao_pct?: number;
          id?: string;
          mc_alvo_pct?: number;
          mc_min_pct?: number;
          nome?: string;
          rebate_pct?: number;
          tenant_id?: string;
          updated_at?: string;
          verba_pct?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'pricing_politica_comercial_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pricing_regras_fiscais: {
        Row: {
          ativo: boolean;
          cfop: string | null;
          cofins_pct: number;
          created_at: string;
          icms_pct: number;
          id: string;
          ipi_pct: number | null;
          mva_pct: number | null;
          ncm_prefixo: string | null;
          observacoes: string | null;
          pis_pct: number;
          regime: string;
          st_bool: boolean;
          tenant_id: string;
          uf_destino: string;
          uf_origem: string;
          updated_at: string;
          vigencia_fim: string | null;
          vigencia_inicio: string;
        };
        Insert: {
          ativo?: boolean;
          cfop?: string | null;
          cofins_pct?: number;
          created_at?: string;
          icms_pct?: number;
          id?: string;
          ipi_pct?: number | null;
          mva_pct?: number | null;
          ncm_prefixo?: string | null;
          observacoes?: string | null;
          pis_pct?: number;
          regime: string;
          st_bool?: boolean;
          tenant_id?: string;
          uf_destino: string;
          uf_origem: string;
          updated_at?: string;
          vigencia_fim?: string | null;
          vigencia_inicio: string;
        };
        Update: {
          ativo?: boolean;
          cfop?: string | null;
          cofins_pct?: number;
          created_at?: string;
          icms_pct?: number;
          id?: string;
          ipi_pct?: number | null;
          mva_pct?: number | null;
          ncm_prefixo?: string | null;
          observacoes?: string | null;
          pis_pct?: number;
          regime?: string;
          st_bool?: boolean;
          tenant_id?: string;
          uf_destino?: string;
          uf_origem?: string;
          updated_at?: string;
          vigencia_fim?: string | null;
          vigencia_inicio?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'pricing_regras_fiscais_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pricing_settings: {
        Row: {
          id: string;
          taxa_cobranca_pct: number | null;
          tenant_id: string;
          uf_origem_padrao: string | null;
        };
        Insert: {
          id?: string;
          taxa_cobranca_pct?: number | null;
          tenant_id?: string;
          uf_origem_padrao?: string | null;
        };
        Update: {
          id?: string;
          taxa_cobranca_pct?: number | null;
          tenant_id?: string;
          uf_origem_padrao?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'pricing_settings_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: true;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pricing_tabelas: {
        Row: {
          aprovado_em: string | null;
          canal: string | null;
          created_at: string;
          escopo: string;
          id: string;
          log_auditoria: Json | null;
          nome: string;
          publicado_em: string | null;
          status: string;
          tenant_id: string;
          updated_at: string;
          versao: number;
          vigencia_fim: string | null;
          vigencia_inicio: string;
        };
        Insert: {
          aprovado_em?: string | null;
          canal?: string | null;
          created_at?: string;
          escopo?: string;
          id?: string;
          log_auditoria?: Json | null;
          nome: string;
          publicado_em?: string | null;
          status?: string;
          tenant_id?: string;
          updated_at?: string;
          versao?: number;
          vigencia_fim?: string | null;
          vigencia_inicio: string;
        };
        Update: {
          aprovado_em?: string | null;
          canal?: string | null;
          created_at?: string;
          escopo?: string;
          id?: string;
          log_auditoria?: Json | null;
          nome?: string;
          publicado_em?: string | null;
          status?: string;
          tenant_id?: string;
          updated_at?: string;
          versao?: number;
          vigencia_fim?: string | null;
          vigencia_inicio?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'pricing_tabelas_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      pricing_tabelas_itens: {
        Row: {
          componentes_json: Json | null;
          created_at: string;
          ctu_snapshot: number | null;
          id: string;
          mc_alvo_pct: number | null;
          mc_min_pct: number | null;
          preco_alvo: number | null;
          preco_min: number | null;
          produto_id: string;
          tabela_id: string;
          tenant_id: string;
          updated_at: string;
        };
        Insert: {
          componentes_json?: Json | null;
          created_at?: string;
          ctu_snapshot?: number | null;
          id?: string;
          mc_alvo_pct?: number | null;
          mc_min_pct?: number | null;
          preco_alvo?: number | null;
          preco_min?: number | null;
          produto_id: string;
          tabela_id: string;
          tenant_id?: string;
          updated_at?: string;
        };
        Update: {
          componentes_json?: Json | null;
          created_at?: string;
          ctu_snapshot?: number | null;
          id?: string;
          mc_alvo_pct?: number | null;
          mc_min_pct?: number | null;
          preco_alvo?: number | null;
          preco_min?: number | null;
          produto_id?: string;
          tabela_id?: string;
          tenant_id?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'pricing_tabelas_itens_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pricing_tabelas_itens_tabela_id_fkey';
            columns: ['tabela_id'];
            isOneToOne: false;
            referencedRelation: 'pricing_tabelas';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'pricing_tabelas_itens_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      product_affinity: {
        Row: {
          ativo: boolean;
          created_at: string;
          id: string;
          produto_destino_id: string;
          produto_origem_id: string;
          score: number | null;
          tenant_id: string;
          tipo_relacao: string;
          updated_at: string;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          produto_destino_id: string;
          produto_origem_id: string;
          score?: number | null;
          tenant_id?: string;
          tipo_relacao?: string;
          updated_at?: string;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          produto_destino_id?: string;
          produto_origem_id?: string;
          score?: number | null;
          tenant_id?: string;
          tipo_relacao?: string;
          updated_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'product_affinity_produto_destino_id_fkey';
            columns: ['produto_destino_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'product_affinity_produto_origem_id_fkey';
            columns: ['produto_origem_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'product_affinity_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      produtos: {
        Row: {
          ativo: boolean;
          busca: string;
          campos_custom: Json | null;
          categoria: string | null;
          codigo: string;
          created_at: string;
          curva_abc: string | null;
          custo: number | null;
          data_fim_promocao: string | null;
          data_inicio_promocao: string | null;
          desconto_maximo: number | null;
          descricao: string | null;
          descricao_promocao: string | null;
          em_promocao: boolean | null;
          estoque_disponivel: number | null;
          estoque_minimo: number | null;
          grupo_id: string | null;
          id: string;
          imagem_url: string | null;
          linha_produto_id: string | null;
          margem: number | null;
          nome: string;
          papel_estrategico: string | null;
          peso_bruto: number | null;
          peso_liquido: number | null;
          preco_base: number | null;
          tenant_id: string;
          tolerancia_abaixo: number | null;
          tolerancia_acima: number | null;
          unidade: string | null;
          updated_at: string;
          visivel_b2b: boolean;
        };
        Insert: {
          ativo?: boolean;
          busca?: never;
          campos_custom?: Json | null;
          categoria?: string | null;
          codigo: string;
          created_at?: string;
          curva_abc?: string | null;
          custo?: number | null;
          data_fim_promocao?: string | null;
          data_inicio_promocao?: string | null;
          desconto_maximo?: number | null;
          descricao?: string | null;
          descricao_promocao?: string | null;
          em_promocao?: boolean | null;
          estoque_disponivel?: number | null;
          estoque_minimo?: number | null;
          grupo_id?: string | null;
          id?: string;
          imagem_url?: string | null;
          linha_produto_id?: string | null;
          margem?: number | null;
          nome: string;
          papel_estrategico?: string | null;
          peso_bruto?: number | null;
          peso_liquido?: number | null;
          preco_base?: number | null;
          tenant_id?: string;
          tolerancia_abaixo?: number | null;
          tolerancia_acima?: number | null;
          unidade?: string | null;
          updated_at?: string;
          visivel_b2b?: boolean;
        };
        Update: {
          ativo?: boolean;
          busca?: never;
          campos_custom?: Json | null;
          categoria?: string | null;
          codigo?: string;
          created_at?: string;
          curva_abc?: string | null;
          custo?: number | null;
          data_fim_promocao?: string | null;
          data_inicio_promocao?: string | null;
          desconto_maximo?: number | null;
          descricao?: string | null;
          descricao_promocao?: string | null;
          em_promocao?: boolean | null;
          estoque_disponivel?: number | null;
          estoque_minimo?: number | null;
          grupo_id?: string | null;
          id?: string;
          imagem_url?: string | null;
          linha_produto_id?: string | null;
          margem?: number | null;
          nome?: string;
          papel_estrategico?: string | null;
          peso_bruto?: number | null;
          peso_liquido?: number | null;
          preco_base?: number | null;
          tenant_id?: string;
          tolerancia_abaixo?: number | null;
          tolerancia_acima?: number | null;
          unidade?: string | null;
          updated_at?: string;
          visivel_b2b?: boolean;
        };
        Relationships: [
          {
            foreignKeyName: 'produtos_grupo_id_fkey';
            columns: ['grupo_id'];
            isOneToOne: false;
            referencedRelation: 'grupos_produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'produtos_linha_produto_id_fkey';
            columns: ['linha_produto_id'];
            isOneToOne: false;
            referencedRelation: 'linhas_produto';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'produtos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      produtos_unidades: {
        Row: {
          ativo: boolean;
          fator_conversao: number | null;
          id: string;
          preco: number | null;
          produto_id: string;
          unidade_id: string;
          unidade_padrao: boolean;
        };
        Insert: {
          ativo?: boolean;
          fator_conversao?: number | null;
          id?: string;
          preco?: number | null;
          produto_id: string;
          unidade_id: string;
          unidade_padrao?: boolean;
        };
        Update: {
          ativo?: boolean;
          fator_conversao?: number | null;
          id?: string;
          preco?: number | null;
          produto_id?: string;
          unidade_id?: string;
          unidade_padrao?: boolean;
        };
        Relationships: [
          {
            foreignKeyName: 'produtos_unidades_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'produtos_unidades_unidade_id_fkey';
            columns: ['unidade_id'];
            isOneToOne: false;
            referencedRelation: 'unidades_medida';
            referencedColumns: ['id'];
          },
        ];
      };
      profiles: {
        Row: {
          aprovado: boolean;
          ativo: boolean;
          created_at: string;
          email: string | null;
          id: string;
          nome: string | null;
        };
        Insert: {
          aprovado?: boolean;
          ativo?: boolean;
          created_at?: string;
          email?: string | null;
          id: string;
          nome?: string | null;
        };
        Update: {
          aprovado?: boolean;
          ativo?: boolean;
          created_at?: string;
          email?: string | null;
          id?: string;
          nome?: string | null;
        };
        Relationships: [];
      };
      promotores: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          email: string | null;
          id: string;
          nome: string;
          tenant_id: string;
          user_id: string | null;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          email?: string | null;
          id?: string;
          nome: string;
          tenant_id?: string;
          user_id?: string | null;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          email?: string | null;
          id?: string;
          nome?: string;
          tenant_id?: string;
          user_id?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'promotores_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      questionario_faixas_score: {
        Row: {
          cor: string;
          id: string;
          nome: string;
          ordem: number;
          questionario_id: string;
          score_maximo: number;
          score_minimo: number;
        };
        Insert: {
          cor: string;
          id?: string;
          nome: string;
          ordem?: number;
          questionario_id: string;
          score_maximo: number;
          score_minimo: number;
        };
        Update: {
          cor?: string;
          id?: string;
          nome?: string;
          ordem?: number;
          questionario_id?: string;
          score_maximo?: number;
          score_minimo?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'questionario_faixas_score_questionario_id_fkey';
            columns: ['questionario_id'];
            isOneToOne: false;
            referencedRelation: 'questionarios';
            referencedColumns: ['id'];
          },
        ];
      };
      questionarios: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          descricao: string | null;
          id: string;
          nome: string;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          nome: string;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          nome?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'questionarios_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      recommend_actions: {
        Row: {
          aceita_em: string | null;
          cliente_id: string | null;
          concluida_em: string | null;
          created_at: string;
          descricao: string | null;
          evento_id: string | null;
          id: string;
          playbook_id: string | null;
          prazo_execucao: string | null;
          prioridade: string;
          resultado: string | null;
          status: string;
          tenant_id: string;
          titulo: string;
          valor_potencial: number | null;
          valor_realizado: number | null;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          aceita_em?: string | null;
          cliente_id?: string | null;
          concluida_em?: string | null;
          created_at?: string;
          descricao?: string | null;
          evento_id?: string | null;
          id?: string;
          playbook_id?: string | null;
          prazo_execucao?: string | null;
          prioridade?: string;
          resultado?: string | null;
          status?: string;
          tenant_id?: string;
          titulo: string;
          valor_potencial?: number | null;
          valor_realizado?: number | null;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          aceita_em?: string | null;
          cliente_id?: string | null;
          concluida_em?: string | null;
          created_at?: string;
          descricao?: string | null;
          evento_id?: string | null;
          id?: string;
          playbook_id?: string | null;
          prazo_execucao?: string | null;
          prioridade?: string;
          resultado?: string | null;
          status?: string;
          tenant_id?: string;
          titulo?: string;
          valor_potencial?: number | null;
          valor_realizado?: number | null;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'recommend_actions_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'recommend_actions_evento_id_fkey';
            columns: ['evento_id'];
            isOneToOne: false;
            referencedRelation: 'sales_events';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'recommend_actions_playbook_id_fkey';
            columns: ['playbook_id'];
            isOneToOne: false;
            referencedRelation: 'playbooks';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'recommend_actions_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'recommend_actions_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      respostas_questionario: {
        Row: {
          agenda_id: string;
          id: string;
          pergunta_id: string;
          valor_arquivo_url: string | null;
          valor_boolean: boolean | null;
          valor_data: string | null;
          valor_hora: string | null;
          valor_json: Json | null;
          valor_numero: number | null;
          valor_texto: string | null;
        };
        Insert: {
          agenda_id: string;
          id?: string;
          pergunta_id: string;
          valor_arquivo_url?: string | null;
          valor_boolean?: boolean | null;
          valor_data?: string | null;
          valor_hora?: string | null;
          valor_json?: Json | null;
          valor_numero?: number | null;
          valor_texto?: string | null;
        };
        Update: {
          agenda_id?: string;
          id?: string;
          pergunta_id?: string;
          valor_arquivo_url?: string | null;
          valor_boolean?: boolean | null;
          valor_data?: string | null;
          valor_hora?: string | null;
          valor_json?: Json | null;
          valor_numero?: number | null;
          valor_texto?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'respostas_questionario_agenda_id_fkey';
            columns: ['agenda_id'];
            isOneToOne: false;
            referencedRelation: 'agenda_supervisor';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'respostas_questionario_pergunta_id_fkey';
            columns: ['pergunta_id'];
            isOneToOne: false;
            referencedRelation: 'perguntas';
            referencedColumns: ['id'];
          },
        ];
      };
      rezoneamentos: {
        Row: {
          aprovado_em: string | null;
          aprovado_por: string | null;
          cliente_id: string;
          created_at: string;
          criado_por: string | null;
          id: string;
          motivo: string | null;
          status: string;
          tenant_id: string;
          vendedor_destino_id: VendedorId | null;
          vendedor_origem_id: VendedorId | null;
        };
        Insert: {
          aprovado_em?: string | null;
          aprovado_por?: string | null;
          cliente_id: string;
          created_at?: string;
          criado_por?: string | null;
          id?: string;
          motivo?: string | null;
          status?: string;
          tenant_id?: string;
          vendedor_destino_id?: VendedorId | null;
          vendedor_origem_id?: VendedorId | null;
        };
        Update: {
          aprovado_em?: string | null;
          aprovado_por?: string | null;
          cliente_id?: string;
          created_at?: string;
          criado_por?: string | null;
          id?: string;
          motivo?: string | null;
          status?: string;
          tenant_id?: string;
          vendedor_destino_id?: VendedorId | null;
          vendedor_origem_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'rezoneamentos_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'rezoneamentos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'rezoneamentos_vendedor_destino_id_fkey';
            columns: ['vendedor_destino_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'rezoneamentos_vendedor_origem_id_fkey';
            columns: ['vendedor_origem_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      roteiro_itens: {
        Row: {
          cliente_id: string;
          created_at: string;
          dia_semana: string | null;
          id: string;
          ordem_sequencia: number | null;
          roteiro_id: string;
          tenant_id: string;
        };
        Insert: {
          cliente_id: string;
          created_at?: string;
          dia_semana?: string | null;
          id?: string;
          ordem_sequencia?: number | null;
          roteiro_id: string;
          tenant_id?: string;
        };
        Update: {
          cliente_id?: string;
          created_at?: string;
          dia_semana?: string | null;
          id?: string;
          ordem_sequencia?: number | null;
          roteiro_id?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'roteiro_itens_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'roteiro_itens_roteiro_id_fkey';
            columns: ['roteiro_id'];
            isOneToOne: false;
            referencedRelation: 'roteiros';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'roteiro_itens_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      roteiros: {
        Row: {
          aprovado_em: string | null;
          aprovado_por: string | null;
          created_at: string;
          criado_por: string | null;
          data_inicio: string | null;
          distancia_total_km: number | null;
          id: string;
          nome: string;
          status: string;
          tempo_estimado_minutos: number | null;
          tenant_id: string;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          aprovado_em?: string | null;
          aprovado_por?: string | null;
          created_at?: string;
          criado_por?: string | null;
          data_inicio?: string | null;
          distancia_total_km?: number | null;
          id?: string;
          nome: string;
          status?: string;
          tempo_estimado_minutos?: number | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          aprovado_em?: string | null;
          aprovado_por?: string | null;
          created_at?: string;
          criado_por?: string | null;
          data_inicio?: string | null;
          distancia_total_km?: number | null;
          id?: string;
          nome?: string;
          status?: string;
          tempo_estimado_minutos?: number | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'roteiros_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'roteiros_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      roteiros_visita: {
        Row: {
          cliente_codigo: string | null;
          cliente_id: string;
          created_at: string;
          data_programada: string;
          data_visita: string | null;
          hora_programada: string | null;
          id: string;
          latitude: number | null;
          longitude: number | null;
          motivo_nao_visita: string | null;
          motivo_sem_venda: string | null;
          observacoes: string | null;
          ordem_sequencia: number | null;
          pedido_id: string | null;
          status: string;
          tenant_id: string;
          vendedor_id: LoginId;
        };
        Insert: {
          cliente_codigo?: string | null;
          cliente_id: string;
          created_at?: string;
          data_programada: string;
          data_visita?: string | null;
          hora_programada?: string | null;
          id?: string;
          latitude?: number | null;
          longitude?: number | null;
          motivo_nao_visita?: string | null;
          motivo_sem_venda?: string | null;
          observacoes?: string | null;
          ordem_sequencia?: number | null;
          pedido_id?: string | null;
          status?: string;
          tenant_id?: string;
          vendedor_id?: LoginId;
        };
        Update: {
          cliente_codigo?: string | null;
          cliente_id?: string;
          created_at?: string;
          data_programada?: string;
          data_visita?: string | null;
          hora_programada?: string | null;
          id?: string;
          latitude?: number | null;
          longitude?: number | null;
          motivo_nao_visita?: string | null;
          motivo_sem_venda?: string | null;
          observacoes?: string | null;
          ordem_sequencia?: number | null;
          pedido_id?: string | null;
          status?: string;
          tenant_id?: string;
          vendedor_id?: LoginId;
        };
        Relationships: [
          {
            foreignKeyName: 'roteiros_visita_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'roteiros_visita_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'roteiros_visita_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      rupture_alerts: {
        Row: {
          cliente_id: string;
          consumo_medio_diario: number | null;
          created_at: string;
          data_estimada_ruptura: string | null;
          dias_cobertura_atual: number | null;
          estoque_pdv: number | null;
          id: string;
          nivel_risco: string;
          produto_id: string;
          resolvido_em: string | null;
          tenant_id: string;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          cliente_id: string;
          consumo_medio_diario?: number | null;
          created_at?: string;
          data_estimada_ruptura?: string | null;
          dias_cobertura_atual?: number | null;
          estoque_pdv?: number | null;
          id?: string;
          nivel_risco: string;
          produto_id: string;
          resolvido_em?: string | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          cliente_id?: string;
          consumo_medio_diario?: number | null;
          created_at?: string;
          data_estimada_ruptura?: string | null;
          dias_cobertura_atual?: number | null;
          estoque_pdv?: number | null;
          id?: string;
          nivel_risco?: string;
          produto_id?: string;
          resolvido_em?: string | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'rupture_alerts_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'rupture_alerts_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'rupture_alerts_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'rupture_alerts_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      sales_events: {
        Row: {
          cliente_id: string | null;
          created_at: string;
          descricao: string | null;
          id: string;
          prioridade: string | null;
          status: string;
          subtipo: string | null;
          tenant_id: string;
          tipo_evento: string;
          titulo: string;
          valor_detectado: number | null;
          valor_referencia: number | null;
          variacao_percentual: number | null;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          cliente_id?: string | null;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          prioridade?: string | null;
          status?: string;
          subtipo?: string | null;
          tenant_id?: string;
          tipo_evento: string;
          titulo: string;
          valor_detectado?: number | null;
          valor_referencia?: number | null;
          variacao_percentual?: number | null;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          cliente_id?: string | null;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          prioridade?: string | null;
          status?: string;
          subtipo?: string | null;
          tenant_id?: string;
          tipo_evento?: string;
          titulo?: string;
          valor_detectado?: number | null;
          valor_referencia?: number | null;
          variacao_percentual?: number | null;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'sales_events_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'sales_events_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'sales_events_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      smart_order_config: {
        Row: {
          arredondar_embalagem: boolean;
          created_at: string;
          dias_historico: number;
          exigir_motivo_override: boolean;
          id: string;
          lead_time_padrao: number;
          modo_historico: string;
          nbo_combos: boolean;
          nbo_cross_sell: boolean;
          nbo_habilitado: boolean;
          nbo_upsell: boolean;
          num_pedidos_historico: number;
          percentual_estoque_seguranca: number;
          peso_recencia: boolean;
          preset: string;
          tenant_id: string;
          tratamento_sem_historico: string;
        };
        Insert: {
          arredondar_embalagem?: boolean;
          created_at?: string;
          dias_historico?: number;
          exigir_motivo_override?: boolean;
          id?: string;
          lead_time_padrao?: number;
          modo_historico?: string;
          nbo_combos?: boolean;
          nbo_cross_sell?: boolean;
          nbo_habilitado?: boolean;
          nbo_upsell?: boolean;
          num_pedidos_historico?: number;
          percentual_estoque_seguranca?: number;
          peso_recencia?: boolean;
          preset?: string;
          tenant_id?: string;
          tratamento_sem_historico?: string;
        };
        Update: {
          arredondar_embalagem?: boolean;
          created_at?: string;
          dias_historico?: number;
          exigir_motivo_override?: boolean;
          id?: string;
          lead_time_padrao?: number;
          modo_historico?: string;
          nbo_combos?: boolean;
          nbo_cross_sell?: boolean;
          nbo_habilitado?: boolean;
          nbo_upsell?: boolean;
          num_pedidos_historico?: number;
          percentual_estoque_seguranca?: number;
          peso_recencia?: boolean;
          preset?: string;
          tenant_id?: string;
          tratamento_sem_historico?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'smart_order_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: true;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      smart_order_kpis: {
        Row: {
          id: string;
          itens_aceitos: number;
          itens_editados: number;
          itens_zerados: number;
          mix_score_medio: number;
          nbo_aceitos: number;
          pedidos_aplicou_tudo: number;
          pedidos_com_sugestao: number;
          periodo_referencia: string;
          soma_comprado: number;
          soma_erro_absoluto: number;
          soma_sugerido: number;
          tenant_id: string;
          total_itens_sugeridos: number;
          total_nbo_exibidos: number;
          total_pedidos: number;
          vendedor_id: VendedorId;
        };
        Insert: {
          id?: string;
          itens_aceitos?: number;
          itens_editados?: number;
          itens_zerados?: number;
          mix_score_medio?: number;
          nbo_aceitos?: number;
          pedidos_aplicou_tudo?: number;
          pedidos_com_sugestao?: number;
          periodo_referencia: string;
          soma_comprado?: number;
          soma_erro_absoluto?: number;
          soma_sugerido?: number;
          tenant_id?: string;
          total_itens_sugeridos?: number;
          total_nbo_exibidos?: number;
          total_pedidos?: number;
          vendedor_id: VendedorId;
        };
        Update: {
          id?: string;
          itens_aceitos?: number;
          itens_editados?: number;
          itens_zerados?: number;
          mix_score_medio?: number;
          nbo_aceitos?: number;
          pedidos_aplicou_tudo?: number;
          pedidos_com_sugestao?: number;
          periodo_referencia?: string;
          soma_comprado?: number;
          soma_erro_absoluto?: number;
          soma_sugerido?: number;
          tenant_id?: string;
          total_itens_sugeridos?: number;
          total_nbo_exibidos?: number;
          total_pedidos?: number;
          vendedor_id?: VendedorId;
        };
        Relationships: [
          {
            foreignKeyName: 'smart_order_kpis_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'smart_order_kpis_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      solicitacoes_b2b: {
        Row: {
          cliente_id: string;
          created_at: string;
          id: string;
          motivo_rejeicao: string | null;
          processado_em: string | null;
          processado_por: string | null;
          status: string;
          tenant_id: string;
          user_id: string;
        };
        Insert: {
          cliente_id: string;
          created_at?: string;
          id?: string;
          motivo_rejeicao?: string | null;
          processado_em?: string | null;
          processado_por?: string | null;
          status?: string;
          tenant_id?: string;
          user_id?: string;
        };
        Update: {
          cliente_id?: string;
          created_at?: string;
          id?: string;
          motivo_rejeicao?: string | null;
          processado_em?: string | null;
          processado_por?: string | null;
          status?: string;
          tenant_id?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'solicitacoes_b2b_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'solicitacoes_b2b_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      stock_checks: {
        Row: {
          cliente_id: string;
          data_registro: string;
          id: string;
          produto_id: string;
          quantidade_estoque: number;
          tenant_id: string;
        };
        Insert: {
          cliente_id: string;
          data_registro?: string;
          id?: string;
          produto_id: string;
          quantidade_estoque: number;
          tenant_id?: string;
        };
        Update: {
          cliente_id?: string;
          data_registro?: string;
          id?: string;
          produto_id?: string;
          quantidade_estoque?: number;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'stock_checks_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'stock_checks_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'stock_checks_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      sugestoes_mix_log: {
        Row: {
          aceito: boolean | null;
          cliente_id: string | null;
          created_at: string;
          id: string;
          motivo: string | null;
          produto_id: string | null;
          score: number | null;
          tenant_id: string;
        };
        Insert: {
          aceito?: boolean | null;
          cliente_id?: string | null;
          created_at?: string;
          id?: string;
          motivo?: string | null;
          produto_id?: string | null;
          score?: number | null;
          tenant_id?: string;
        };
        Update: {
          aceito?: boolean | null;
          cliente_id?: string | null;
          created_at?: string;
          id?: string;
          motivo?: string | null;
          produto_id?: string | null;
          score?: number | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'sugestoes_mix_log_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'sugestoes_mix_log_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'sugestoes_mix_log_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      supervisor_expenses: {
        Row: {
          agenda_id: string | null;
          amount: number;
          category_id: string | null;
          city: string | null;
          cliente_id: string | null;
          created_at: string;
          expense_date: string;
          expense_time: string | null;
          id: string;
          included_in_report_at: string | null;
          latitude: number | null;
          longitude: number | null;
          notes: string | null;
          payment_method: string;
          policy_flag: string | null;
          report_id: string | null;
          state: string | null;
          status: string;
          supervisor_id: VendedorId;
          supplier: string | null;
          tenant_id: string;
          vendedor_id: VendedorId | null;
        };
        Insert: {
          agenda_id?: string | null;
          amount: number;
          category_id?: string | null;
          city?: string | null;
          cliente_id?: string | null;
          created_at?: string;
          expense_date: string;
          expense_time?: string | null;
          id?: string;
          included_in_report_at?: string | null;
          latitude?: number | null;
          longitude?: number | null;
          notes?: string | null;
          payment_method: string;
          policy_flag?: string | null;
          report_id?: string | null;
          state?: string | null;
          status?: string;
          supervisor_id: VendedorId;
          supplier?: string | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Update: {
          agenda_id?: string | null;
          amount?: number;
          category_id?: string | null;
          city?: string | null;
          cliente_id?: string | null;
          created_at?: string;
          expense_date?: string;
          expense_time?: string | null;
          id?: string;
          included_in_report_at?: string | null;
          latitude?: number | null;
          longitude?: number | null;
          notes?: string | null;
          payment_method?: string;
          policy_flag?: string | null;
          report_id?: string | null;
          state?: string | null;
          status?: string;
          supervisor_id?: VendedorId;
          supplier?: string | null;
          tenant_id?: string;
          vendedor_id?: VendedorId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'supervisor_expenses_agenda_id_fkey';
            columns: ['agenda_id'];
            isOneToOne: false;
            referencedRelation: 'agenda_supervisor';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'supervisor_expenses_category_id_fkey';
            columns: ['category_id'];
            isOneToOne: false;
            referencedRelation: 'expense_categories';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'supervisor_expenses_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'supervisor_expenses_report_id_fkey';
            columns: ['report_id'];
            isOneToOne: false;
            referencedRelation: 'expense_reports';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'supervisor_expenses_supervisor_id_fkey';
            columns: ['supervisor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'supervisor_expenses_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'supervisor_expenses_vendedor_id_fkey';
            columns: ['vendedor_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
        ];
      };
      sync_custom_tables: {
        Row: {
          created_at: string;
          table_key: string;
          table_label: string;
          tenant_id: string;
        };
        Insert: {
          created_at?: string;
          table_key: string;
          table_label: string;
          tenant_id?: string;
        };
        Update: {
          created_at?: string;
          table_key?: string;
          table_label?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'sync_custom_tables_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      sync_field_mappings: {
        Row: {
          created_at: string;
          dedup_strategy: string | null;
          field_mappings: Json;
          id: string;
          lookup_config: Json | null;
          post_import_sql: string | null;
          schedule_days_of_week: number[] | null;
          schedule_enabled: boolean | null;
          schedule_frequency: string | null;
          schedule_interval_minutes: number | null;
          schedule_next_run_at: string | null;
          schedule_time: string | null;
          soft_delete_enabled: boolean | null;
          source_table: string;
          table_name: string;
          tenant_id: string;
          updated_at: string;
          upsert_key: string | null;
        };
        Insert: {
          created_at?: string;
          dedup_strategy?: string | null;
          field_mappings?: Json;
          id?: string;
          lookup_config?: Json | null;
          post_import_sql?: string | null;
          schedule_days_of_week?: number[] | null;
          schedule_enabled?: boolean | null;
          schedule_frequency?: string | null;
          schedule_interval_minutes?: number | null;
          schedule_next_run_at?: string | null;
          schedule_time?: string | null;
          soft_delete_enabled?: boolean | null;
          source_table: string;
          table_name: string;
          tenant_id?: string;
          updated_at?: string;
          upsert_key?: string | null;
        };
        Update: {
          created_at?: string;
          dedup_strategy?: string | null;
          field_mappings?: Json;
          id?: string;
          lookup_config?: Json | null;
          post_import_sql?: string | null;
          schedule_days_of_week?: number[] | null;
          schedule_enabled?: boolean | null;
          schedule_frequency?: string | null;
          schedule_interval_minutes?: number | null;
          schedule_next_run_at?: string | null;
          schedule_time?: string | null;
          soft_delete_enabled?: boolean | null;
          source_table?: string;
          table_name?: string;
          tenant_id?: string;
          updated_at?: string;
          upsert_key?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'sync_field_mappings_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      sync_logs: {
        Row: {
          error_details: Json | null;
          finished_at: string | null;
          id: string;
          records_deactivated: number;
          records_errors: number;
          records_inserted: number;
          records_total: number;
          records_updated: number;
          source_id: string | null;
          source_name: string;
          source_type: string;
          started_at: string;
          status: string;
          target_table: string | null;
          tenant_id: string;
        };
        Insert: {
          error_details?: Json | null;
          finished_at?: string | null;
          id?: string;
          records_deactivated?: number;
          records_errors?: number;
          records_inserted?: number;
          records_total?: number;
          records_updated?: number;
          source_id?: string | null;
          source_name: string;
          source_type: string;
          started_at?: string;
          status?: string;
          target_table?: string | null;
          tenant_id?: string;
        };
        Update: {
          error_details?: Json | null;
          finished_at?: string | null;
          id?: string;
          records_deactivated?: number;
          records_errors?: number;
          records_inserted?: number;
          records_total?: number;
          records_updated?: number;
          source_id?: string | null;
          source_name?: string;
          source_type?: string;
          started_at?: string;
          status?: string;
          target_table?: string | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'sync_logs_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      sync_queue: {
        Row: {
          created_at: string;
          created_by: string | null;
          error_message: string | null;
          finished_at: string | null;
          id: string;
          priority: number;
          source_id: string | null;
          source_name: string;
          source_type: string;
          started_at: string | null;
          status: string;
          target_table: string | null;
          tenant_id: string;
        };
        Insert: {
          created_at?: string;
          created_by?: string | null;
          error_message?: string | null;
          finished_at?: string | null;
          id?: string;
          priority?: number;
          source_id?: string | null;
          source_name: string;
          source_type: string;
          started_at?: string | null;
          status?: string;
          target_table?: string | null;
          tenant_id?: string;
        };
        Update: {
          created_at?: string;
          created_by?: string | null;
          error_message?: string | null;
          finished_at?: string | null;
          id?: string;
          priority?: number;
          source_id?: string | null;
          source_name?: string;
          source_type?: string;
          started_at?: string | null;
          status?: string;
          target_table?: string | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'sync_queue_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      sync_schedule_config: {
        Row: {
          enabled: boolean;
          frequency: string;
          id: string;
          last_sync_at: string | null;
          next_sync_at: string | null;
          tenant_id: string;
        };
        Insert: {
          enabled?: boolean;
          frequency?: string;
          id?: string;
          last_sync_at?: string | null;
          next_sync_at?: string | null;
          tenant_id?: string;
        };
        Update: {
          enabled?: boolean;
          frequency?: string;
          id?: string;
          last_sync_at?: string | null;
          next_sync_at?: string | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'sync_schedule_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: true;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      tabelas_preco: {
        Row: {
          ativo: boolean;
          campos_custom: Json | null;
          codigo: string;
          created_at: string;
          id: string;
          nome: string;
          percentual_ajuste: number | null;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo: string;
          created_at?: string;
          id?: string;
          nome: string;
          percentual_ajuste?: number | null;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo?: string;
          created_at?: string;
          id?: string;
          nome?: string;
          percentual_ajuste?: number | null;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'tabelas_preco_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      tenant_invitations: {
        Row: {
          accepted_at: string | null;
          accepted_by: string | null;
          created_at: string;
          created_by: string | null;
          email: string | null;
          expires_at: string;
          id: string;
          role: string;
          tenant_id: string;
          token: string;
        };
        Insert: {
          accepted_at?: string | null;
          accepted_by?: string | null;
          created_at?: string;
          created_by?: string | null;
          email?: string | null;
          expires_at?: string;
          id?: string;
          role?: string;
          tenant_id?: string;
          token?: string;
        };
        Update: {
          accepted_at?: string | null;
          accepted_by?: string | null;
          created_at?: string;
          created_by?: string | null;
          email?: string | null;
          expires_at?: string;
          id?: string;
          role?: string;
          tenant_id?: string;
          token?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'tenant_invitations_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      tenant_members: {
        Row: {
          ativo: boolean;
          created_at: string;
          id: string;
          role: string;
          tenant_id: string;
          user_id: string;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          role?: string;
          tenant_id?: string;
          user_id: string;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          id?: string;
          role?: string;
          tenant_id?: string;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'tenant_members_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      tenants: {
        Row: {
          ativo: boolean;
          cnpj: string | null;
          created_at: string;
          flex_allow_credit_above_base: boolean;
          id: string;
          logo_url: string | null;
          max_usuarios: number | null;
          max_vendedores: number | null;
          modulos_permitidos: Json | null;
          name: string;
          plano: string | null;
          razao_social: string | null;
          slug: string | null;
          updated_at: string;
        };
        Insert: {
          ativo?: boolean;
          cnpj?: string | null;
          created_at?: string;
          flex_allow_credit_above_base?: boolean;
          id?: string;
          logo_url?: string | null;
          max_usuarios?: number | null;
          max_vendedores?: number | null;
          modulos_permitidos?: Json | null;
          name: string;
          plano?: string | null;
          razao_social?: string | null;
          slug?: string | null;
          updated_at?: string;
        };
        Update: {
          ativo?: boolean;
          cnpj?: string | null;
          created_at?: string;
          flex_allow_credit_above_base?: boolean;
          id?: string;
          logo_url?: string | null;
          max_usuarios?: number | null;
          max_vendedores?: number | null;
          modulos_permitidos?: Json | null;
          name?: string;
          plano?: string | null;
          razao_social?: string | null;
          slug?: string | null;
          updated_at?: string;
        };
        Relationships: [];
      };
      tipos_cliente: {
        Row: {
          ativo: boolean;
          campos_custom: Json | null;
          codigo: string;
          created_at: string;
          descricao: string;
          id: string;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo: string;
          created_at?: string;
          descricao: string;
          id?: string;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo?: string;
          created_at?: string;
          descricao?: string;
          id?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'tipos_cliente_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      tipos_compromisso: {
        Row: {
          ativo: boolean;
          codigo: string;
          cor: string | null;
          created_at: string;
          descricao: string;
          id: string;
          questionario_id: string | null;
          requer_cliente: boolean;
          requer_vendedor: boolean;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          cor?: string | null;
          created_at?: string;
          descricao: string;
          id?: string;
          questionario_id?: string | null;
          requer_cliente?: boolean;
          requer_vendedor?: boolean;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          cor?: string | null;
          created_at?: string;
          descricao?: string;
          id?: string;
          questionario_id?: string | null;
          requer_cliente?: boolean;
          requer_vendedor?: boolean;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'tipos_compromisso_questionario_id_fkey';
            columns: ['questionario_id'];
            isOneToOne: false;
            referencedRelation: 'questionarios';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'tipos_compromisso_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      trade_config: {
        Row: {
          distancia_gps_max_m: number | null;
          meses_historico_ruptura: number | null;
          obriga_2_fotos: boolean | null;
          obriga_atividade: boolean | null;
          tenant_id: string;
          valida_gps_checkin: boolean | null;
        };
        Insert: {
          distancia_gps_max_m?: number | null;
          meses_historico_ruptura?: number | null;
          obriga_2_fotos?: boolean | null;
          obriga_atividade?: boolean | null;
          tenant_id?: string;
          valida_gps_checkin?: boolean | null;
        };
        Update: {
          distancia_gps_max_m?: number | null;
          meses_historico_ruptura?: number | null;
          obriga_2_fotos?: boolean | null;
          obriga_atividade?: boolean | null;
          tenant_id?: string;
          valida_gps_checkin?: boolean | null;
        };
        Relationships: [
          {
            foreignKeyName: 'trade_config_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: true;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      trade_visita_itens: {
        Row: {
          created_at: string;
          foto1_url: string | null;
          foto2_url: string | null;
          grupo_id: string | null;
          id: string;
          observacao: string | null;
          operacao_id: string | null;
          produto_devolucao_id: string | null;
          qt_devolucao: number | null;
          sequencia: number;
          tenant_id: string;
          un_devolucao: string | null;
          visita_id: string;
        };
        Insert: {
          created_at?: string;
          foto1_url?: string | null;
          foto2_url?: string | null;
          grupo_id?: string | null;
          id?: string;
          observacao?: string | null;
          operacao_id?: string | null;
          produto_devolucao_id?: string | null;
          qt_devolucao?: number | null;
          sequencia?: number;
          tenant_id?: string;
          un_devolucao?: string | null;
          visita_id: string;
        };
        Update: {
          created_at?: string;
          foto1_url?: string | null;
          foto2_url?: string | null;
          grupo_id?: string | null;
          id?: string;
          observacao?: string | null;
          operacao_id?: string | null;
          produto_devolucao_id?: string | null;
          qt_devolucao?: number | null;
          sequencia?: number;
          tenant_id?: string;
          un_devolucao?: string | null;
          visita_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'trade_visita_itens_grupo_id_fkey';
            columns: ['grupo_id'];
            isOneToOne: false;
            referencedRelation: 'grupos_produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'trade_visita_itens_operacao_id_fkey';
            columns: ['operacao_id'];
            isOneToOne: false;
            referencedRelation: 'operacoes_promotor';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'trade_visita_itens_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'trade_visita_itens_visita_id_fkey';
            columns: ['visita_id'];
            isOneToOne: false;
            referencedRelation: 'visitas';
            referencedColumns: ['id'];
          },
        ];
      };
      trade_visita_rupturas: {
        Row: {
          created_at: string;
          id: string;
          produto_id: string;
          qt_estoque: number | null;
          status_ruptura: string | null;
          tenant_id: string;
          un_estoque: string | null;
          visita_id: string;
        };
        Insert: {
          created_at?: string;
          id?: string;
          produto_id: string;
          qt_estoque?: number | null;
          status_ruptura?: string | null;
          tenant_id?: string;
          un_estoque?: string | null;
          visita_id: string;
        };
        Update: {
          created_at?: string;
          id?: string;
          produto_id?: string;
          qt_estoque?: number | null;
          status_ruptura?: string | null;
          tenant_id?: string;
          un_estoque?: string | null;
          visita_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'trade_visita_rupturas_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'trade_visita_rupturas_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'trade_visita_rupturas_visita_id_fkey';
            columns: ['visita_id'];
            isOneToOne: false;
            referencedRelation: 'visitas';
            referencedColumns: ['id'];
          },
        ];
      };
      unidades_medida: {
        Row: {
          ativo: boolean;
          campos_custom: Json | null;
          codigo: string;
          created_at: string;
          descricao: string | null;
          id: string;
          tenant_id: string;
        };
        Insert: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo: string;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          tenant_id?: string;
        };
        Update: {
          ativo?: boolean;
          campos_custom?: Json | null;
          codigo?: string;
          created_at?: string;
          descricao?: string | null;
          id?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'unidades_medida_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      user_activity_logs: {
        Row: {
          action: string;
          created_at: string;
          details: Json | null;
          entity_id: string | null;
          entity_name: string | null;
          entity_type: string | null;
          id: string;
          tenant_id: string | null;
          user_id: string;
        };
        Insert: {
          action: string;
          created_at?: string;
          details?: Json | null;
          entity_id?: string | null;
          entity_name?: string | null;
          entity_type?: string | null;
          id?: string;
          tenant_id?: string | null;
          user_id?: string;
        };
        Update: {
          action?: string;
          created_at?: string;
          details?: Json | null;
          entity_id?: string | null;
          entity_name?: string | null;
          entity_type?: string | null;
          id?: string;
          tenant_id?: string | null;
          user_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'user_activity_logs_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      user_roles: {
        Row: {
          created_at: string;
          id: string;
          role: string;
          user_id: string;
        };
        Insert: {
          created_at?: string;
          id?: string;
          role: string;
          user_id: string;
        };
        Update: {
          created_at?: string;
          id?: string;
          role?: string;
          user_id?: string;
        };
        Relationships: [];
      };
      vendedores: {
        Row: {
          ativo: boolean;
          bairro: string | null;
          base_endereco: string | null;
          base_latitude: number | null;
          base_longitude: number | null;
          campos_custom: Json | null;
          cargo: string | null;
          celular: string | null;
          cep: string | null;
          cidade: string | null;
          codigo: string;
          comissao_percentual: number | null;
          complemento: string | null;
          cpf: string | null;
          created_at: string;
          data_nascimento: string | null;
          email: string | null;
          endereco: string | null;
          id: VendedorId;
          nome: string;
          numero: string | null;
          regiao: string | null;
          rg: string | null;
          superior_imediato_id: VendedorId | null;
          telefone: string | null;
          tenant_id: string;
          tipo: string | null;
          uf: string | null;
          updated_at: string;
          user_id: LoginId | null;
        };
        Insert: {
          ativo?: boolean;
          bairro?: string | null;
          base_endereco?: string | null;
          base_latitude?: number | null;
          base_longitude?: number | null;
          campos_custom?: Json | null;
          cargo?: string | null;
          celular?: string | null;
          cep?: string | null;
          cidade?: string | null;
          codigo: string;
          comissao_percentual?: number | null;
          complemento?: string | null;
          cpf?: string | null;
          created_at?: string;
          data_nascimento?: string | null;
          email?: string | null;
          endereco?: string | null;
          id?: VendedorId;
          nome: string;
          numero?: string | null;
          regiao?: string | null;
          rg?: string | null;
          superior_imediato_id?: VendedorId | null;
          telefone?: string | null;
          tenant_id?: string;
          tipo?: string | null;
          uf?: string | null;
          updated_at?: string;
          user_id?: LoginId | null;
        };
        Update: {
          ativo?: boolean;
          bairro?: string | null;
          base_endereco?: string | null;
          base_latitude?: number | null;
          base_longitude?: number | null;
          campos_custom?: Json | null;
          cargo?: string | null;
          celular?: string | null;
          cep?: string | null;
          cidade?: string | null;
          codigo?: string;
          comissao_percentual?: number | null;
          complemento?: string | null;
          cpf?: string | null;
          created_at?: string;
          data_nascimento?: string | null;
          email?: string | null;
          endereco?: string | null;
          id?: VendedorId;
          nome?: string;
          numero?: string | null;
          regiao?: string | null;
          rg?: string | null;
          superior_imediato_id?: VendedorId | null;
          telefone?: string | null;
          tenant_id?: string;
          tipo?: string | null;
          uf?: string | null;
          updated_at?: string;
          user_id?: LoginId | null;
        };
        Relationships: [
          {
            foreignKeyName: 'vendedores_superior_imediato_id_fkey';
            columns: ['superior_imediato_id'];
            isOneToOne: false;
            referencedRelation: 'vendedores';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vendedores_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      visitas: {
        Row: {
          checkin_hora: string | null;
          checkin_latitude: number | null;
          checkin_longitude: number | null;
          checkout_hora: string | null;
          checkout_latitude: number | null;
          checkout_longitude: number | null;
          cliente_id: string;
          created_at: string;
          data_visita: string;
          distancia_checkin_m: number | null;
          enviado: boolean;
          id: string;
          observacoes: string | null;
          promotor_id: string | null;
          tenant_id: string;
          tipo: string;
        };
        Insert: {
          checkin_hora?: string | null;
          checkin_latitude?: number | null;
          checkin_longitude?: number | null;
          checkout_hora?: string | null;
          checkout_latitude?: number | null;
          checkout_longitude?: number | null;
          cliente_id: string;
          created_at?: string;
          data_visita?: string;
          distancia_checkin_m?: number | null;
          enviado?: boolean;
          id?: string;
          observacoes?: string | null;
          promotor_id?: string | null;
          tenant_id?: string;
          tipo?: string;
        };
        Update: {
          checkin_hora?: string | null;
          checkin_latitude?: number | null;
          checkin_longitude?: number | null;
          checkout_hora?: string | null;
          checkout_latitude?: number | null;
          checkout_longitude?: number | null;
          cliente_id?: string;
          created_at?: string;
          data_visita?: string;
          distancia_checkin_m?: number | null;
          enviado?: boolean;
          id?: string;
          observacoes?: string | null;
          promotor_id?: string | null;
          tenant_id?: string;
          tipo?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'visitas_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: false;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'visitas_promotor_id_fkey';
            columns: ['promotor_id'];
            isOneToOne: false;
            referencedRelation: 'promotores';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'visitas_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_campanhas: {
        Row: {
          altura_banner: string;
          ativo: boolean;
          banner_url: string | null;
          categoria_filtro: string | null;
          cor_fundo: string;
          cor_texto: string;
          data_fim: string | null;
          data_inicio: string;
          desconto_percentual: number;
          descricao: string | null;
          id: string;
          ordem: number;
          produto_ids: string[] | null;
          tenant_id: string;
          tipo: string;
          titulo: string;
          vitrine_id: string;
        };
        Insert: {
          altura_banner?: string;
          ativo?: boolean;
          banner_url?: string | null;
          categoria_filtro?: string | null;
          cor_fundo?: string;
          cor_texto?: string;
          data_fim?: string | null;
          data_inicio?: string;
          desconto_percentual?: number;
          descricao?: string | null;
          id?: string;
          ordem?: number;
          produto_ids?: string[] | null;
          tenant_id?: string;
          tipo: string;
          titulo: string;
          vitrine_id: string;
        };
        Update: {
          altura_banner?: string;
          ativo?: boolean;
          banner_url?: string | null;
          categoria_filtro?: string | null;
          cor_fundo?: string;
          cor_texto?: string;
          data_fim?: string | null;
          data_inicio?: string;
          desconto_percentual?: number;
          descricao?: string | null;
          id?: string;
          ordem?: number;
          produto_ids?: string[] | null;
          tenant_id?: string;
          tipo?: string;
          titulo?: string;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_campanhas_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_campanhas_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_categorias: {
        Row: {
          ativo: boolean;
          id: string;
          nome: string;
          vitrine_id: string;
        };
        Insert: {
          ativo?: boolean;
          id?: string;
          nome: string;
          vitrine_id: string;
        };
        Update: {
          ativo?: boolean;
          id?: string;
          nome?: string;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_categorias_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_combo_itens: {
        Row: {
          combo_id: string;
          id: string;
          ordem: number;
          produto_externo_id: string | null;
          produto_interno_id: string | null;
          produto_tipo: string;
          quantidade: number;
        };
        Insert: {
          combo_id: string;
          id?: string;
          ordem?: number;
          produto_externo_id?: string | null;
          produto_interno_id?: string | null;
          produto_tipo: string;
          quantidade?: number;
        };
        Update: {
          combo_id?: string;
          id?: string;
          ordem?: number;
          produto_externo_id?: string | null;
          produto_interno_id?: string | null;
          produto_tipo?: string;
          quantidade?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_combo_itens_combo_id_fkey';
            columns: ['combo_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_combos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_combo_itens_produto_externo_id_fkey';
            columns: ['produto_externo_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_produtos_externos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_combo_itens_produto_interno_id_fkey';
            columns: ['produto_interno_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_produtos';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_combos: {
        Row: {
          ativo: boolean;
          created_at: string;
          data_fim: string | null;
          data_inicio: string;
          descricao: string | null;
          id: string;
          imagem_url: string | null;
          nome: string;
          preco_combo: number;
          preco_original: number;
          tenant_id: string;
          vitrine_id: string;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string;
          descricao?: string | null;
          id?: string;
          imagem_url?: string | null;
          nome: string;
          preco_combo: number;
          preco_original?: number;
          tenant_id?: string;
          vitrine_id: string;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string;
          descricao?: string | null;
          id?: string;
          imagem_url?: string | null;
          nome?: string;
          preco_combo?: number;
          preco_original?: number;
          tenant_id?: string;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_combos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_combos_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_cupons: {
        Row: {
          ativo: boolean;
          codigo: string;
          created_at: string;
          data_fim: string | null;
          data_inicio: string;
          id: string;
          limite_uso: number | null;
          tenant_id: string;
          tipo_desconto: string;
          usos_realizados: number;
          valor_desconto: number;
          valor_minimo_pedido: number;
          vitrine_id: string;
        };
        Insert: {
          ativo?: boolean;
          codigo: string;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string;
          id?: string;
          limite_uso?: number | null;
          tenant_id?: string;
          tipo_desconto: string;
          usos_realizados?: number;
          valor_desconto?: number;
          valor_minimo_pedido?: number;
          vitrine_id: string;
        };
        Update: {
          ativo?: boolean;
          codigo?: string;
          created_at?: string;
          data_fim?: string | null;
          data_inicio?: string;
          id?: string;
          limite_uso?: number | null;
          tenant_id?: string;
          tipo_desconto?: string;
          usos_realizados?: number;
          valor_desconto?: number;
          valor_minimo_pedido?: number;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_cupons_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_cupons_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_itens_pedido: {
        Row: {
          id: string;
          nome_produto: string;
          pedido_id: string;
          preco_unitario: number;
          produto_externo_id: string | null;
          produto_id: string | null;
          produto_interno_id: string | null;
          produto_tipo: string;
          quantidade: number;
          subpedido_id: string | null;
          subtotal: number;
        };
        Insert: {
          id?: string;
          nome_produto: string;
          pedido_id: string;
          preco_unitario: number;
          produto_externo_id?: string | null;
          produto_id?: string | null;
          produto_interno_id?: string | null;
          produto_tipo: string;
          quantidade: number;
          subpedido_id?: string | null;
          subtotal: number;
        };
        Update: {
          id?: string;
          nome_produto?: string;
          pedido_id?: string;
          preco_unitario?: number;
          produto_externo_id?: string | null;
          produto_id?: string | null;
          produto_interno_id?: string | null;
          produto_tipo?: string;
          quantidade?: number;
          subpedido_id?: string | null;
          subtotal?: number;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_itens_pedido_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_itens_pedido_produto_externo_id_fkey';
            columns: ['produto_externo_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_produtos_externos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_itens_pedido_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_itens_pedido_produto_interno_id_fkey';
            columns: ['produto_interno_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_itens_pedido_subpedido_id_fkey';
            columns: ['subpedido_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_subpedidos';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_pedidos: {
        Row: {
          cliente_bairro: string | null;
          cliente_endereco: string | null;
          cliente_nome: string;
          cliente_telefone: string;
          conta_id: string | null;
          created_at: string;
          cupom_id: string | null;
          desconto_cupom: number;
          forma_pagamento: string;
          id: string;
          observacoes: string | null;
          status: string;
          subtotal: number;
          taxa_entrega: number;
          tem_split: boolean;
          tenant_id: string;
          total: number;
          vitrine_id: string;
        };
        Insert: {
          cliente_bairro?: string | null;
          cliente_endereco?: string | null;
          cliente_nome: string;
          cliente_telefone: string;
          conta_id?: string | null;
          created_at?: string;
          cupom_id?: string | null;
          desconto_cupom?: number;
          forma_pagamento: string;
          id?: string;
          observacoes?: string | null;
          status?: string;
          subtotal?: number;
          taxa_entrega?: number;
          tem_split?: boolean;
          tenant_id?: string;
          total: number;
          vitrine_id: string;
        };
        Update: {
          cliente_bairro?: string | null;
          cliente_endereco?: string | null;
          cliente_nome?: string;
          cliente_telefone?: string;
          conta_id?: string | null;
          created_at?: string;
          cupom_id?: string | null;
          desconto_cupom?: number;
          forma_pagamento?: string;
          id?: string;
          observacoes?: string | null;
          status?: string;
          subtotal?: number;
          taxa_entrega?: number;
          tem_split?: boolean;
          tenant_id?: string;
          total?: number;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_pedidos_cupom_id_fkey';
            columns: ['cupom_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_cupons';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_pedidos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_pedidos_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_produtos: {
        Row: {
          ativo: boolean;
          destaque: boolean;
          estoque_vitrine: number;
          id: string;
          preco_base_distribuidor: number | null;
          preco_venda: number | null;
          produto_id: string;
          vitrine_id: string;
        };
        Insert: {
          ativo?: boolean;
          destaque?: boolean;
          estoque_vitrine?: number;
          id?: string;
          preco_base_distribuidor?: number | null;
          preco_venda?: number | null;
          produto_id: string;
          vitrine_id: string;
        };
        Update: {
          ativo?: boolean;
          destaque?: boolean;
          estoque_vitrine?: number;
          id?: string;
          preco_base_distribuidor?: number | null;
          preco_venda?: number | null;
          produto_id?: string;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_produtos_produto_id_fkey';
            columns: ['produto_id'];
            isOneToOne: false;
            referencedRelation: 'produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_produtos_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_produtos_externos: {
        Row: {
          ativo: boolean;
          categoria_id: string | null;
          codigo_barras: string | null;
          descricao: string | null;
          estoque: number;
          fornecedor_nome: string | null;
          id: string;
          imagem_url: string | null;
          nome: string;
          preco_custo: number | null;
          preco_venda: number;
          tenant_id: string;
          unidade: string;
          vitrine_id: string;
        };
        Insert: {
          ativo?: boolean;
          categoria_id?: string | null;
          codigo_barras?: string | null;
          descricao?: string | null;
          estoque?: number;
          fornecedor_nome?: string | null;
          id?: string;
          imagem_url?: string | null;
          nome: string;
          preco_custo?: number | null;
          preco_venda: number;
          tenant_id?: string;
          unidade?: string;
          vitrine_id: string;
        };
        Update: {
          ativo?: boolean;
          categoria_id?: string | null;
          codigo_barras?: string | null;
          descricao?: string | null;
          estoque?: number;
          fornecedor_nome?: string | null;
          id?: string;
          imagem_url?: string | null;
          nome?: string;
          preco_custo?: number | null;
          preco_venda?: number;
          tenant_id?: string;
          unidade?: string;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_produtos_externos_categoria_id_fkey';
            columns: ['categoria_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_categorias';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_produtos_externos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_produtos_externos_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_regras_markup: {
        Row: {
          ativo: boolean;
          categoria_id: string | null;
          categoria_nome: string | null;
          grupo_id: string | null;
          id: string;
          markup_percentual: number;
          nome: string;
          preco_max: number | null;
          preco_min: number | null;
          prioridade: number;
          tenant_id: string;
          tipo_filtro: string;
          vitrine_id: string;
        };
        Insert: {
          ativo?: boolean;
          categoria_id?: string | null;
          categoria_nome?: string | null;
          grupo_id?: string | null;
          id?: string;
          markup_percentual: number;
          nome: string;
          preco_max?: number | null;
          preco_min?: number | null;
          prioridade?: number;
          tenant_id?: string;
          tipo_filtro: string;
          vitrine_id: string;
        };
        Update: {
          ativo?: boolean;
          categoria_id?: string | null;
          categoria_nome?: string | null;
          grupo_id?: string | null;
          id?: string;
          markup_percentual?: number;
          nome?: string;
          preco_max?: number | null;
          preco_min?: number | null;
          prioridade?: number;
          tenant_id?: string;
          tipo_filtro?: string;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_regras_markup_categoria_id_fkey';
            columns: ['categoria_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_categorias';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_regras_markup_grupo_id_fkey';
            columns: ['grupo_id'];
            isOneToOne: false;
            referencedRelation: 'grupos_produtos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_regras_markup_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_regras_markup_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrine_subpedidos: {
        Row: {
          id: string;
          origem: string;
          pedido_id: string;
          status: string;
          subtotal: number;
          tenant_id: string;
          vitrine_id: string;
        };
        Insert: {
          id?: string;
          origem: string;
          pedido_id: string;
          status?: string;
          subtotal?: number;
          tenant_id?: string;
          vitrine_id: string;
        };
        Update: {
          id?: string;
          origem?: string;
          pedido_id?: string;
          status?: string;
          subtotal?: number;
          tenant_id?: string;
          vitrine_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrine_subpedidos_pedido_id_fkey';
            columns: ['pedido_id'];
            isOneToOne: false;
            referencedRelation: 'vitrine_pedidos';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_subpedidos_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrine_subpedidos_vitrine_id_fkey';
            columns: ['vitrine_id'];
            isOneToOne: false;
            referencedRelation: 'vitrines';
            referencedColumns: ['id'];
          },
        ];
      };
      vitrines: {
        Row: {
          aceita_cartao: boolean;
          aceita_pix: boolean;
          aceita_retirada: boolean;
          ativo: boolean;
          banner_url: string | null;
          cliente_id: string;
          cor_fonte: string | null;
          cor_primaria: string | null;
          cor_secundaria: string | null;
          created_at: string;
          id: string;
          logo_url: string | null;
          margem_padrao_pct: number | null;
          nome_loja: string;
          raio_entrega_km: number;
          slug: string;
          taxa_entrega: number;
          tema: string;
          tenant_id: string;
        };
        Insert: {
          aceita_cartao?: boolean;
          aceita_pix?: boolean;
          aceita_retirada?: boolean;
          ativo?: boolean;
          banner_url?: string | null;
          cliente_id: string;
          cor_fonte?: string | null;
          cor_primaria?: string | null;
          cor_secundaria?: string | null;
          created_at?: string;
          id?: string;
          logo_url?: string | null;
          margem_padrao_pct?: number | null;
          nome_loja: string;
          raio_entrega_km?: number;
          slug?: string;
          taxa_entrega?: number;
          tema?: string;
          tenant_id?: string;
        };
        Update: {
          aceita_cartao?: boolean;
          aceita_pix?: boolean;
          aceita_retirada?: boolean;
          ativo?: boolean;
          banner_url?: string | null;
          cliente_id?: string;
          cor_fonte?: string | null;
          cor_primaria?: string | null;
          cor_secundaria?: string | null;
          created_at?: string;
          id?: string;
          logo_url?: string | null;
          margem_padrao_pct?: number | null;
          nome_loja?: string;
          raio_entrega_km?: number;
          slug?: string;
          taxa_entrega?: number;
          tema?: string;
          tenant_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'vitrines_cliente_id_fkey';
            columns: ['cliente_id'];
            isOneToOne: true;
            referencedRelation: 'clientes';
            referencedColumns: ['id'];
          },
          {
            foreignKeyName: 'vitrines_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      webhook_data_sources: {
        Row: {
          ativo: boolean;
          created_at: string;
          description: string | null;
          field_mappings: Json;
          id: string;
          last_received_at: string | null;
          last_received_status: string | null;
          nome: string;
          post_import_sql: string | null;
          secret_token: string;
          soft_delete_enabled: boolean;
          target_table: string | null;
          tenant_id: string;
          total_records_received: number;
          updated_at: string;
          upsert_key: string | null;
        };
        Insert: {
          ativo?: boolean;
          created_at?: string;
          description?: string | null;
          field_mappings?: Json;
          id?: string;
          last_received_at?: string | null;
          last_received_status?: string | null;
          nome: string;
          post_import_sql?: string | null;
          secret_token?: string;
          soft_delete_enabled?: boolean;
          target_table?: string | null;
          tenant_id?: string;
          total_records_received?: number;
          updated_at?: string;
          upsert_key?: string | null;
        };
        Update: {
          ativo?: boolean;
          created_at?: string;
          description?: string | null;
          field_mappings?: Json;
          id?: string;
          last_received_at?: string | null;
          last_received_status?: string | null;
          nome?: string;
          post_import_sql?: string | null;
          secret_token?: string;
          soft_delete_enabled?: boolean;
          target_table?: string | null;
          tenant_id?: string;
          total_records_received?: number;
          updated_at?: string;
          upsert_key?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'webhook_data_sources_tenant_id_fkey';
            columns: ['tenant_id'];
            isOneToOne: false;
            referencedRelation: 'tenants';
            referencedColumns: ['id'];
          },
        ];
      };
      webhook_received_logs: {
        Row: {
          error_details: Json | null;
          id: string;
          ip_address: string | null;
          received_at: string;
          records_deactivated: number;
          records_errors: number;
          records_inserted: number;
          records_received: number;
          status: string;
          webhook_source_id: string;
        };
        Insert: {
          error_details?: Json | null;
          id?: string;
          ip_address?: string | null;
          received_at?: string;
          records_deactivated?: number;
          records_errors?: number;
          records_inserted?: number;
          records_received?: number;
          status: string;
          webhook_source_id: string;
        };
        Update: {
          error_details?: Json | null;
          id?: string;
          ip_address?: string | null;
          received_at?: string;
          records_deactivated?: number;
          records_errors?: number;
          records_inserted?: number;
          records_received?: number;
          status?: string;
          webhook_source_id?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'webhook_received_logs_webhook_source_id_fkey';
            columns: ['webhook_source_id'];
            isOneToOne: false;
            referencedRelation: 'webhook_data_sources';
            referencedColumns: ['id'];
          },
        ];
      };
    };
    Views: {
      crm_credito_clientes: {
        Row: {
          atraso_dias: number | null;
          cliente_id: string | null;
          disponivel: number | null;
          limite: number | null;
          status_credito: string | null;
        };
        Relationships: [];
      };
      crm_evolution_status: {
        Row: {
          company_id: string | null;
          id: string | null;
          instance_name: string | null;
          is_connected: boolean | null;
        };
        Relationships: [];
      };
      crm_rdstation_resumo: {
        Row: {
          ativo: boolean | null;
          company_id: string | null;
          created_at: string | null;
          id: string | null;
          last_received_at: string | null;
          nome: string | null;
          total_criados: number | null;
          total_duplicados: number | null;
          total_recebidos: number | null;
        };
        Relationships: [];
      };
      external_db_config_safe: {
        Row: {
          ativo: boolean | null;
          created_at: string | null;
          database_name: string | null;
          host: string | null;
          id: string | null;
          nome: string | null;
          password: string | null;
          port: number | null;
          schedule_days_of_week: number[] | null;
          schedule_enabled: boolean | null;
          schedule_frequency: string | null;
          schedule_interval_minutes: number | null;
          schedule_next_run_at: string | null;
          schedule_time: string | null;
          ssl_mode: string | null;
          tenant_id: string | null;
          username: string | null;
        };
        Relationships: [];
      };
      loja_campanhas: {
        Row: {
          altura_banner: string | null;
          banner_url: string | null;
          categoria_filtro: string | null;
          cor_fundo: string | null;
          cor_texto: string | null;
          desconto_percentual: number | null;
          descricao: string | null;
          id: string | null;
          ordem: number | null;
          produto_ids: string[] | null;
          tipo: string | null;
          titulo: string | null;
          vitrine_id: string | null;
        };
        Relationships: [];
      };
      loja_combos: {
        Row: {
          created_at: string | null;
          descricao: string | null;
          id: string | null;
          imagem_url: string | null;
          itens: Json | null;
          nome: string | null;
          preco_combo: number | null;
          preco_original: number | null;
          vitrine_id: string | null;
        };
        Relationships: [];
      };
      loja_cupons: {
        Row: {
          codigo: string | null;
          created_at: string | null;
          id: string | null;
          tipo_desconto: string | null;
          valor_desconto: number | null;
          valor_minimo_pedido: number | null;
          vitrine_id: string | null;
        };
        Relationships: [];
      };
      loja_produtos: {
        Row: {
          categoria: string | null;
          descricao: string | null;
          destaque: boolean | null;
          estoque: number | null;
          fornecedor: string | null;
          id: string | null;
          imagem_url: string | null;
          nome: string | null;
          preco: number | null;
          produto_id: string | null;
          tipo: string | null;
          vitrine_id: string | null;
        };
        Relationships: [];
      };
      loja_vitrines: {
        Row: {
          aceita_cartao: boolean | null;
          aceita_pix: boolean | null;
          aceita_retirada: boolean | null;
          banner_url: string | null;
          cor_fonte: string | null;
          cor_primaria: string | null;
          cor_secundaria: string | null;
          id: string | null;
          logo_url: string | null;
          nome_loja: string | null;
          slug: string | null;
          taxa_entrega: number | null;
          tema: string | null;
        };
        Relationships: [];
      };
      portal_itens_pedido: {
        Row: {
          campanha_id: number | null;
          created_at: string | null;
          fator_conversao: number | null;
          id: string | null;
          is_bonificado: boolean | null;
          pedido_id: string | null;
          preco_unitario: number | null;
          produto_codigo: string | null;
          produto_id: string | null;
          quantidade: number | null;
          valor_total: number | null;
        };
        Relationships: [];
      };
      portal_pedidos: {
        Row: {
          cliente_id: string | null;
          data_entrega: string | null;
          data_pedido: string | null;
          id: string | null;
          numero: string | null;
          observacoes: string | null;
          status: string | null;
          valor_bonificacao: number | null;
          valor_total: number | null;
        };
        Relationships: [];
      };
      portal_precos: {
        Row: {
          id: string | null;
          preco: number | null;
          produto_id: string | null;
          tabela_preco_id: string | null;
        };
        Relationships: [];
      };
      portal_produtos: {
        Row: {
          ativo: boolean | null;
          categoria: string | null;
          codigo: string | null;
          data_fim_promocao: string | null;
          data_inicio_promocao: string | null;
          descricao: string | null;
          descricao_promocao: string | null;
          em_promocao: boolean | null;
          estoque_disponivel: number | null;
          grupo_id: string | null;
          id: string | null;
          imagem_url: string | null;
          nome: string | null;
          preco_base: number | null;
          unidade: string | null;
          visivel_b2b: boolean | null;
        };
        Relationships: [];
      };
      vitrine_catalogo: {
        Row: {
          ativo: boolean | null;
          categoria: string | null;
          codigo: string | null;
          descricao: string | null;
          estoque_disponivel: number | null;
          grupo_id: string | null;
          id: string | null;
          imagem_url: string | null;
          nome: string | null;
          preco_base: number | null;
          unidade: string | null;
        };
        Relationships: [];
      };
      vw_cliente_vendedor: {
        Row: {
          ativo: boolean | null;
          cliente_codigo: string | null;
          cliente_id: string | null;
          data_vinculo: string | null;
          id: string | null;
          nome_fantasia: string | null;
          razao_social: string | null;
          tenant_id: string | null;
          vendedor_codigo: string | null;
          vendedor_id: LoginId | null;
          vendedor_nome: string | null;
        };
        Relationships: [];
      };
    };
    Functions: {
      accept_tenant_invitation: {
        Args: { invitation_token: string | null; };
        Returns: Json;
      };
      alterar_se_igual: {
        Args: { p_tabela: string | null; p_onde: Json | null; p_colunas: Json | null; p_lidas: Json | null; };
        Returns: Json;
      };
      aprovar_rezoneamento: {
        Args: { p_id: string | null; };
        Returns: undefined;
      };
      aprovar_solicitacao_b2b: {
        Args: { p_id: string | null; };
        Returns: undefined;
      };
      buscar_clientes_filtrados: {
        Args: { p_cliente_ids?: string[] | null; p_search?: string | null; p_letter?: string | null; p_tipo_ids?: string[] | null; p_include_inactive?: boolean | null; p_offset?: number | null; p_limit?: number | null; };
        Returns: ({ data: Json; total_count: number; })[];
      };
      close_flex_month: {
        Args: { p_reference_month: string | null; p_observacoes?: string | null; };
        Returns: number;
      };
      contar_clientes_ativos: {
        Args: { p_vendedores?: string[] | null; };
        Returns: number;
      };
      contar_clientes_por_roteiro: {
        Args: never;
        Returns: Json;
      };
      contar_clientes_por_vendedor: {
        Args: never;
        Returns: Json;
      };
      contar_positivacao: {
        Args: { p_vendedor_id?: string | null; };
        Returns: Json;
      };
      create_pedido_com_itens: {
        Args: { p_pedido: Json | null; p_itens: Json | null; };
        Returns: Database['public']['Tables']['pedidos']['Row'];
        SetofOptions: { from: '*'; to: 'pedidos'; isOneToOne: true; isSetofReturn: false };
      };
      current_tenant_id: {
        Args: never;
        Returns: string;
      };
      descontos_portal_pedido: {
        Args: { p_pedido_id: string | null; };
        Returns: ({ id: string; tipo: string; produtos: string[]; percentual: number; quantidade_minima: number; quantidade_maxima: number; })[];
      };
      enforce_flex_saldo_pedido: {
        Args: { p_pedido_id: string | null; };
        Returns: Json;
      };
      enviar_pedido_b2b: {
        Args: { p_pedido: Json | null; p_itens: Json | null; };
        Returns: Database['public']['Tables']['pedidos']['Row'];
        SetofOptions: { from: '*'; to: 'pedidos'; isOneToOne: true; isSetofReturn: false };
      };
      flex_abre_mes: {
        Args: never;
        Returns: undefined;
      };
      flex_creditos_pendentes: {
        Args: { p_vendedor_id: string | null; };
        Returns: number;
      };
      flex_custos_pedido: {
        Args: { p_pedido_id: string | null; };
        Returns: ({ item_pedido_id: string; custo: number; })[];
      };
      flex_faltante_pedido: {
        Args: { p_pedido_id: string | null; };
        Returns: number;
      };
      flex_pago_pedido: {
        Args: { p_pedido_id: string | null; p_vendedor_id: string | null; };
        Returns: ({ devolvido: number; retido: number; retido_apos: number; })[];
      };
      flex_resumo_mensal: {
        Args: { p_meses: string[] | null; p_vendedor_id?: string | null; p_produto_id?: string | null; p_linha_id?: string | null; p_grupo_id?: string | null; };
        Returns: ({ mes: string; tipo: string; tipo_usuario: string; de_pedido: boolean; total: number; movimentos: number; })[];
      };
      flex_saldo_mes: {
        Args: { p_vendedor_id: string | null; };
        Returns: number;
      };
      gerar_relatorio_despesas: {
        Args: { p_id: string | null; p_inicio: string | null; p_fim: string | null; p_despesas: string[] | null; p_supervisor?: string | null; };
        Returns: Database['public']['Tables']['expense_reports']['Row'];
        SetofOptions: { from: '*'; to: 'expense_reports'; isOneToOne: true; isSetofReturn: false };
      };
      get_boletos_vencidos_resumo: {
        Args: never;
        Returns: ({ cliente_id: string; dias_atraso: number; valor_total: number; quantidade: number; })[];
      };
      get_chamados_kpis_setor: {
        Args: never;
        Returns: ({ setor_destino: string; abertos: number; atrasados: number; criticos: number; tempo_medio_horas: number; sla_cumprimento_pct: number; })[];
      };
      get_chamados_kpis_vendedor: {
        Args: never;
        Returns: ({ user_id: string; em_aberto: number; atrasados: number; })[];
      };
      get_cliente_saude: {
        Args: { p_cliente_id: string | null; };
        Returns: Json;
      };
      get_clientes_boletos_abertos_ids: {
        Args: never;
        Returns: (string)[];
      };
      get_clientes_boletos_vencidos_ids: {
        Args: never;
        Returns: (string)[];
      };
      get_clientes_carteira_promotor: {
        Args: { _promotor_id: string | null; };
        Returns: (Database['public']['Tables']['clientes']['Row'])[];
        SetofOptions: { from: '*'; to: 'clientes'; isOneToOne: false; isSetofReturn: true };
      };
      get_clientes_por_nome: {
        Args: { p_nomes: string[] | null; };
        Returns: ({ id: string; razao_social: string; nome_fantasia: string; })[];
      };
      get_clientes_que_nao_compraram: {
        Args: { p_produto_ids?: string[] | null; p_grupo_ids?: string[] | null; p_dias?: number | null; };
        Returns: (string)[];
      };
      get_clientes_sem_vinculo: {
        Args: never;
        Returns: (string)[];
      };
      get_clientes_ultima_compra: {
        Args: never;
        Returns: ({ cliente_id: string; ultima_compra: string; })[];
      };
      get_crm_pipeline_metrics: {
        Args: { p_company_id: string | null; };
        Returns: ({ stage_id: string; stage_name: string; stage_color: string; count: number; total_value: number; avg_days_in_stage: number; })[];
      };
      get_crm_report: {
        Args: { p_company_id: string | null; p_start: string | null; p_end: string | null; p_previous_start: string | null; p_previous_end: string | null; };
        Returns: Json;
      };
      get_crm_target_progress: {
        Args: { p_company_id: string | null; };
        Returns: ({ id: string; period_type: string; period_start: string; target_value: number; target_deals: number; achieved_value: number; achieved_deals: number; })[];
      };
      get_current_tenant_id: {
        Args: never;
        Returns: string;
      };
      get_descontos_maximos_batch: {
        Args: { p_vendedor_id: string | null; p_produto_ids: string[] | null; };
        Returns: ({ produto_id: string; percentual_desconto: number; })[];
      };
      get_empresa_config_public: {
        Args: never;
        Returns: (Database['public']['Tables']['empresa_configuracoes']['Row'])[];
        SetofOptions: { from: '*'; to: 'empresa_configuracoes'; isOneToOne: false; isSetofReturn: true };
      };
      get_empresa_credenciais: {
        Args: { p_tenant_id?: string | null; };
        Returns: ({ erp_api_token: string; geocoding_api_key: string; erp_config: Json; })[];
      };
      get_empresa_do_convite: {
        Args: { invitation_token: string | null; };
        Returns: ({ nome: string; logo_url: string; })[];
      };
      get_letras_clientes: {
        Args: never;
        Returns: ({ letra: string; })[];
      };
      get_lideranca_desempenho: {
        Args: { p_vendedores: string[] | null; p_anterior: string | null; p_inicio: string | null; p_ate: string | null; p_antes: string | null; p_status: string[] | null; p_fuso: string | null; };
        Returns: Json;
      };
      get_mix_cobertura: {
        Args: { p_desde: string | null; };
        Returns: Json;
      };
      get_mix_indicadores: {
        Args: { p_inicio: string | null; p_antes: string | null; p_inicio_anterior: string | null; p_linha_basica?: string | null; };
        Returns: Json;
      };
      get_ml_baseline: {
        Args: never;
        Returns: Json;
      };
      get_objecoes_analytics: {
        Args: { p_start: string | null; p_end: string | null; };
        Returns: Json;
      };
      get_pedidos_por_cliente: {
        Args: { p_cliente_ids: string[] | null; };
        Returns: ({ cliente_id: string; pedidos: number; })[];
      };
      get_positivacao: {
        Args: { p_vendedor_id: string | null; p_granularidade: string | null; p_periodos: number | null; };
        Returns: Json;
      };
      get_proximo_passo: {
        Args: never;
        Returns: string;
      };
      get_qualidade_vendas: {
        Args: { p_vendedores: string[] | null; p_inicio: string | null; p_antes: string | null; p_status: string[] | null; p_fuso: string | null; };
        Returns: Json;
      };
      get_radar_excecoes: {
        Args: { p_vendedores: string[] | null; p_anterior: string | null; p_inicio: string | null; p_antes: string | null; p_desde: string | null; p_hoje: string | null; p_frequencia: number | null; p_folga: number | null; p_status: string[] | null; p_fuso: string | null; };
        Returns: Json;
      };
      get_radar_mix: {
        Args: { p_vendedores: string[] | null; p_inicio: string | null; p_antes: string | null; p_status: string[] | null; p_fuso: string | null; };
        Returns: Json;
      };
      get_relatorio_vendas: {
        Args: { p_inicio: string | null; p_fim: string | null; p_fuso: string | null; p_vendedores?: string[] | null; p_equipe_de?: string | null; };
        Returns: Json;
      };
      get_subordinados_todos: {
        Args: { p_superior_id: string | null; };
        Returns: (string)[];
      };
      get_table_columns: {
        Args: { p_table_name: string | null; };
        Returns: ({ column_name: string; data_type: string; })[];
      };
      get_vendas_desde: {
        Args: { p_inicio: string | null; p_equipe_de?: string | null; };
        Returns: number;
      };
      get_vendas_por_vendedor: {
        Args: { p_inicio: string | null; p_fim: string | null; p_equipe_de?: string | null; };
        Returns: Json;
      };
      get_vendas_realizadas: {
        Args: { p_inicio: string | null; p_antes: string | null; p_vendedores: string[] | null; };
        Returns: Json;
      };
      get_vendas_realizadas_equipe: {
        Args: { p_inicio: string | null; p_antes: string | null; };
        Returns: Json;
      };
      get_vendedor_dados_sensiveis: {
        Args: { p_vendedor_id: string | null; };
        Returns: ({ cpf: string; rg: string; data_nascimento: string; comissao_percentual: number; })[];
      };
      get_vendedor_responsavel: {
        Args: { p_cliente_id: string | null; p_user_id: string | null; p_vendedor_override?: string | null; };
        Returns: string;
      };
      get_visitas_equipe: {
        Args: { p_logins: string[] | null; p_inicio: string | null; p_fim: string | null; };
        Returns: Json;
      };
      is_admin: {
        Args: never;
        Returns: boolean;
      };
      is_admin_or_leader: {
        Args: never;
        Returns: boolean;
      };
      is_staff: {
        Args: never;
        Returns: boolean;
      };
      join_tenant_by_code: {
        Args: { tenant_code: string | null; };
        Returns: Json;
      };
      leave_entered_company: {
        Args: never;
        Returns: undefined;
      };
      list_public_tables: {
        Args: never;
        Returns: ({ table_name: string; })[];
      };
      listar_combos_grupo_visiveis: {
        Args: { p_uf?: string | null; p_vendedor_id?: string | null; p_cliente_id?: string | null; };
        Returns: (Database['public']['Tables']['combos_grupo']['Row'])[];
        SetofOptions: { from: '*'; to: 'combos_grupo'; isOneToOne: false; isSetofReturn: true };
      };
      listar_combos_mix_bonus_visiveis: {
        Args: { p_uf?: string | null; p_vendedor_id?: string | null; p_cliente_id?: string | null; };
        Returns: (Database['public']['Tables']['combos_mix_bonus']['Row'])[];
        SetofOptions: { from: '*'; to: 'combos_mix_bonus'; isOneToOne: false; isSetofReturn: true };
      };
      listar_combos_visiveis: {
        Args: { p_uf?: string | null; p_vendedor_id?: string | null; p_cliente_id?: string | null; };
        Returns: (Database['public']['Tables']['combos']['Row'])[];
        SetofOptions: { from: '*'; to: 'combos'; isOneToOne: false; isSetofReturn: true };
      };
      log_user_activity: {
        Args: { p_action: string | null; p_entity_type?: string | null; p_entity_id?: string | null; p_entity_name?: string | null; p_details?: Json | null; };
        Returns: undefined;
      };
      mark_crm_proposal_sent: {
        Args: { p_proposal_id: string | null; p_message_id: string | null; };
        Returns: undefined;
      };
      my_customer_ids: {
        Args: never;
        Returns: string[];
      };
      note_imported_stock: {
        Args: { p_product_ids: string[] | null; };
        Returns: undefined;
      };
      preco_com_markup: {
        Args: { p_base: number | null; p_percentual: number | null; };
        Returns: number;
      };
      preparar_crm: {
        Args: never;
        Returns: string;
      };
      process_flex_transaction: {
        Args: { p_tenant_id: string | null; p_cliente_id: string | null; p_pedido_id: string | null; p_item_pedido_id: string | null; p_transaction_type: string | null; p_base_price: number | null; p_applied_price: number | null; p_margin_percent: number | null; p_quantity: number | null; p_amount: number | null; p_description?: string | null; p_vendedor_id?: string | null; p_id?: string | null; };
        Returns: string;
      };
      process_order_flex_batch: {
        Args: { p_pedido_id: string | null; p_items: Json | null; };
        Returns: Json;
      };
      refresh_chamados_kpis: {
        Args: never;
        Returns: undefined;
      };
      registrar_auditoria_pricing: {
        Args: { p_tabela_id: string | null; p_registro: Json | null; };
        Returns: undefined;
      };
      reopen_flex_month: {
        Args: { p_reference_month: string | null; };
        Returns: number;
      };
      reprecificar_itens: {
        Args: { p_itens: Json | null; };
        Returns: number;
      };
      restore_present_records: {
        Args: { p_table_name: string | null; p_key_column: string | null; p_imported_keys: string[] | null; };
        Returns: undefined;
      };
      resumo_do_catalogo: {
        Args: { p_tabela: string | null; p_vendedor_id?: string | null; p_tabelas_preco?: string[] | null; };
        Returns: number[];
      };
      reverse_pedido_flex: {
        Args: { p_pedido_id: string | null; };
        Returns: undefined;
      };
      salvar_bi_dashboard: {
        Args: { p_id: string | null; p_name: string | null; p_description: string | null; p_is_public: boolean | null; p_allowed_cargos: string[] | null; p_allowed_user_ids: string[] | null; p_versao?: string | null; };
        Returns: boolean;
      };
      salvar_combo_vitrine: {
        Args: { p_id: string | null; p_combo: Json | null; p_itens: Json | null; p_versao?: string | null; };
        Returns: undefined;
      };
      salvar_faixas_combo: {
        Args: { p_combo_id: string | null; p_faixas: Json | null; p_versao?: string | null; };
        Returns: undefined;
      };
      salvar_itens_combo: {
        Args: { p_combo_id: string | null; p_itens: Json | null; p_preco_sugerido: number | null; p_versao?: string | null; };
        Returns: undefined;
      };
      salvar_mix_ideal_produtos: {
        Args: { p_tipo_cliente_id: string | null; p_produtos: Json | null; p_versao?: string | null; };
        Returns: undefined;
      };
      salvar_regras_visibilidade_combo: {
        Args: { p_combo_id: string | null; p_tipo: string | null; p_modo: string | null; p_valores: string[] | null; p_escopo?: string | null; p_versao?: string | null; };
        Returns: undefined;
      };
      salvar_respostas_questionario: {
        Args: { p_agenda_id: string | null; p_respostas: Json | null; };
        Returns: undefined;
      };
      salvar_roteiro: {
        Args: { p_roteiro: Json | null; p_itens: Json | null; p_dias?: Json | null; p_versao?: string | null; };
        Returns: undefined;
      };
      soft_delete_absent_records: {
        Args: { p_table_name: string | null; p_key_column: string | null; p_imported_keys: string[] | null; p_tenant_id: string | null; };
        Returns: number;
      };
      store_external_db_password: {
        Args: { p_config_id: string | null; p_password: string | null; };
        Returns: undefined;
      };
      transfer_flex_user_balance: {
        Args: { p_from_vendedor_id: string | null; p_to_vendedor_id: string | null; p_amount: number | null; p_description?: string | null; p_id?: string | null; };
        Returns: Json;
      };
      transferir_clientes: {
        Args: { p_destinos: Json | null; };
        Returns: number;
      };
      trocar_linhas: {
        Args: { p_tabela: string | null; p_coluna: string | null; p_dono: string | null; p_linhas: Json | null; p_versao?: string | null; };
        Returns: undefined;
      };
      update_pedido_com_itens: {
        Args: { p_pedido_id: string | null; p_pedido: Json | null; p_itens: Json | null; };
        Returns: undefined;
      };
      versao_das_linhas: {
        Args: { p_tabela: string | null; p_coluna: string | null; p_dono: string | null; };
        Returns: string;
      };
    };
    Enums: Record<never, never>;
    CompositeTypes: Record<never, never>;
  };
};

type Tables = Database['public']['Tables'];
/** A row as it is read, as it is inserted, and as a part of it is changed. */
export type Row<T extends keyof Tables> = Tables[T]['Row'];
export type Insert<T extends keyof Tables> = Tables[T]['Insert'];
export type Update<T extends keyof Tables> = Tables[T]['Update'];
