/*
 * Holds the chosen period for the whole reports page and hands it to the pipeline, performance and
 * objections tabs; the targets tab takes none. The period changes in two ways, by a preset button
 * or by the free date field, and both replace the range as a whole. A separate preset key only
 * decides which button looks pressed.
 */
import { Button } from '@mantine/core';
import { useState } from 'react';
import { CrmCompanyNeeded, CrmLayout } from '@/crm/core/components/CrmPage';
import { type Period, PeriodField } from '@/kit/fields/PeriodField';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { PageFrame } from '@/kit/page/PageFrame';
import { dateOfDay, dayKeyOf } from '@/shared/dates';
import { ObjecoesReportTab } from '../components/ObjecoesReportTab';
import { PerformanceReportTab } from '../components/PerformanceReportTab';
import { PipelineReportTab } from '../components/PipelineReportTab';
import styles from '../components/reports.module.css';
import { SalesTargetsTab } from '../components/SalesTargetsTab';
import { type DateRange, periodPresets } from '../rules/period';

/** Where deals stop, who sells, and how far the targets are. Objections are the company's, with or without its CRM. */
export function CrmReportsPage() {
  // Null means that the dates were picked by hand. The starting key must belong to the first
  // preset, whose range is used just below.
  const [preset, setPreset] = useState<string | null>('current_month');
  // Worked out once, on the first render, and then kept until somebody chooses again. A page left
  // open past midnight at the month's end goes on showing the old month.
  const [dateRange, setDateRange] = useState<DateRange>(() => periodPresets[0].range());

  // A period with one end missing is ignored, so the tabs keep the last complete range.
  function choose({ from, to }: Period) {
    if (!from || !to) return;
    const end = dateOfDay(to);
    // The end of a range is included, so it moves to the day's last millisecond. Picking 10 to 12
    // March ends on the 12th at 23:59:59.999; without this step, deals made during that day could
    // fall outside.
    end.setHours(23, 59, 59, 999);
    // No button stays pressed after a manual choice, even if the dates happen to equal a preset.
    setPreset(null);
    setDateRange({ start: dateOfDay(from), end });
  }

  return (
    <CrmLayout>
      <PageFrame
        title="Relatórios & Analytics"
        subtitle="Acompanhe métricas de vendas, conversão e performance do time"
      >
        <div className={styles.presets}>
          {periodPresets.map(({ key, label, range }) => (
            <Button
              key={key}
              variant={preset === key ? 'filled' : 'default'}
              aria-pressed={preset === key}
              onClick={() => {
                // The key and the range have to be set together, or the pressed button would name
                // another period than the one shown. `range()` reads the clock at the click, so
                // pressing the same preset again brings it up to date.
                setPreset(key);
                setDateRange(range());
              }}
            >
              {label}
            </Button>
          ))}
          <PeriodField
            label="Período"
            value={{ from: dayKeyOf(dateRange.start), to: dayKeyOf(dateRange.end) }}
            onChange={choose}
          />
        </div>
        <AddressTabs
          label="Relatórios"
          tabs={[
            {
              id: 'pipeline',
              label: 'Pipeline',
              content: (
                <div className={styles.tab}>
                  <CrmCompanyNeeded>
                    <PipelineReportTab dateRange={dateRange} />
                  </CrmCompanyNeeded>
                </div>
              ),
            },
            {
              id: 'performance',
              label: 'Performance',
              content: (
                <div className={styles.tab}>
                  <CrmCompanyNeeded>
                    <PerformanceReportTab dateRange={dateRange} />
                  </CrmCompanyNeeded>
                </div>
              ),
            },
            {
              id: 'targets',
              label: 'Metas',
              content: (
                <div className={styles.tab}>
                  <CrmCompanyNeeded>
                    <SalesTargetsTab />
                  </CrmCompanyNeeded>
                </div>
              ),
            },
            {
              id: 'objecoes',
              label: 'Objeções',
              content: (
                <div className={styles.tab}>
                  <ObjecoesReportTab dateRange={dateRange} />
                </div>
              ),
            },
          ]}
        />
      </PageFrame>
    </CrmLayout>
  );
}
