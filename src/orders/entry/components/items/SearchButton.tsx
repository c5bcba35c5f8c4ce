/*
 * Renders the full-width button for the product search and the hint to select a price table first;
 * neither keeps state, so the caller decides when they appear and when the button is disabled.
 */
import { Button } from '@mantine/core';
import { IconSearch } from '@tabler/icons-react';
import type { Ref } from 'react';
import styles from './items.module.css';

type Props = { disabled: boolean; onClick: () => void; buttonRef?: Ref<HTMLButtonElement> };

export const SearchButton = ({ disabled, onClick, buttonRef }: Props) => (
  <Button
    ref={buttonRef}
    fullWidth
    className={styles.search}
    disabled={disabled}
    onClick={onClick}
    leftSection={<IconSearch size={20} aria-hidden />}
  >
    Pesquisar produto por nome ou código...
  </Button>
);

export const TableHint = () => <p className={styles.hint}>Selecione uma tabela de preços primeiro</p>;
