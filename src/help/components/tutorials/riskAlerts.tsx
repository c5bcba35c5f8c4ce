import { IconAlertTriangle } from '@tabler/icons-react';
import { Panel, Row, Rows } from './mockups';

/** The same alerts are shown where the rules and where the figures are explained. */
export const RiskAlerts = () => (
  <Panel icon={IconAlertTriangle} accent="danger" title="Alertas Ativos">
    <Rows>
      <Row
        icon={IconAlertTriangle}
        tone="danger"
        isTinted
        name="Restaurante Exemplo"
        detail="Pedido só com a linha básica"
        value="100%"
      />
      <Row
        icon={IconAlertTriangle}
        tone="warning"
        isTinted
        name="Peixaria Exemplo"
        detail="Muito da linha básica"
        value="84%"
      />
      <Row
        icon={IconAlertTriangle}
        tone="warning"
        isTinted
        name="Mercado Exemplo"
        detail="Muito da linha básica"
        value="76%"
      />
    </Rows>
  </Panel>
);
