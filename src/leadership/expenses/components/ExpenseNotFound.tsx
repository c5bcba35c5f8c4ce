/*
 * Stands in for an expense that could not be found and offers the way back to the list.
 */
import { Button } from '@mantine/core';
import { IconReceiptOff } from '@tabler/icons-react';
import { Link } from 'react-router';
import { MessageCard } from '@/kit/lists/MessageCard';

export const ExpenseNotFound = () => (
  <MessageCard
    icon={IconReceiptOff}
    title="Despesa não encontrada"
    actions={
      <Button component={Link} to="/lideranca/despesas">
        Voltar para lista
      </Button>
    }
  />
);
