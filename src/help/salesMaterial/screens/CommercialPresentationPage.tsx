/*
 * Renders the public sales page from presentationModules and offers the same presentation as a
 * PDF. The modules are split once, at load, into highlighted ones and the rest; the first go
 * through Highlight with large pictures and metrics, the second through the smaller ModuleCard.
 * Both share ModuleHead and Screenshot, so headings and picture sizes stay alike. The component's
 * one piece of state says whether an export is running, and both download buttons depend on it.
 */
import { IconArrowLeft, IconCheck, IconDownload, IconSparkles } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { exportPresentationPdf } from '../data/exportPresentationPdf';
import {
  PICTURE_SIZE,
  type PresentationModule,
  presentationHighlightCount,
  presentationModules,
} from '../rules/presentationModules';
import styles from './CommercialPresentationPage.module.css';

/**
 * This and the next filter test the same flag in opposite ways, so a module lands in exactly one
 * of the two bands, in its original order.
 */
const highlights = presentationModules.filter(({ highlight }) => highlight);
const others = presentationModules.filter(({ highlight }) => !highlight);

/**
 * Pairs of value and label. The first two follow the module list, at present 17 and 5, while the
 * last two are fixed text. The labels are the React keys, so they must differ.
 */
const figures = [
  [String(presentationModules.length), 'Módulos'],
  [String(presentationHighlightCount), 'Novidades 2026'],
  ['100%', 'Mobile + Offline'],
  ['ERP', 'Integrado'],
] as const;

/** What the app offers, for people who don't have it yet. */
export function CommercialPresentationPage() {
  // Shared by the button in the header and the one at the end, so that starting an export from
  // either disables both and a second one can't run alongside.
  const [isExporting, setIsExporting] = useState(false);
  const download = async () => {
    setIsExporting(true);
    // Failures while building or saving the PDF are caught inside and shown as a notice, so the
    // await returns and the line below enables the buttons again. If the export began to pass
    // those errors on, this would need a finally, or the buttons would stay disabled.
    await exportPresentationPdf();
    setIsExporting(false);
  };
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        {/* Another app answers there. */}
        <a className={styles.back} href="/" aria-label="Voltar">
          <IconArrowLeft size={20} aria-hidden />
        </a>
        <span className={styles.upright} />
        <div className={styles.brand}>
          <span>APRESENTAÇÃO COMERCIAL · 2026</span>
          <strong>Korvalo</strong>
        </div>
        <button type="button" className={styles.gold} disabled={isExporting} onClick={download}>
          {isExporting ? (
            'Gerando...'
          ) : (
            <>
              <IconDownload size={18} aria-hidden /> Baixar PDF
            </>
          )}
        </button>
      </header>
      <main>
        <section className={styles.opening}>
          <div className={styles.inner}>
            <div>
              <Caption>PLATAFORMA DE FORÇA DE VENDAS</Caption>
              <h1>
                Vender com
                <br />
                <em>inteligência</em>,
                <br />
                gerir com clareza.
              </h1>
              <p>
                Roteirização inteligente, playbooks guiados, cockpit de liderança e pedidos com IA em uma
                única plataforma para equipes comerciais de alta performance.
              </p>
            </div>
            <dl className={styles.figures}>
              {figures.map(([value, label]) => (
                <div key={label}>
                  <dt>{label}</dt>
                  <dd>{value}</dd>
                </div>
              ))}
            </dl>
          </div>
        </section>

        <section className={styles.band}>
          <BandHead
            caption={
              <>
                <IconSparkles size={18} aria-hidden /> NOVIDADES 2026
              </>
            }
            title="Cinco módulos que mudam o jogo"
            note="Os destaques deste ano levam a operação comercial a um padrão enterprise."
          />
          {highlights.map((module) => (
            <Highlight key={module.id} {...module} />
          ))}
        </section>

        <section className={styles.band} data-warm>
          <BandHead
            caption="PLATAFORMA COMPLETA"
            title="Todos os módulos"
            note="Cada módulo é uma peça de uma operação comercial integrada."
          />
          <div className={styles.cards}>
            {others.map((module) => (
              <ModuleCard key={module.id} {...module} />
            ))}
          </div>
        </section>

        <section className={styles.closing}>
          <Caption>PRÓXIMOS PASSOS</Caption>
          <h2>
            Pronto para elevar
            <br />
            sua operação comercial?
          </h2>
          <p>Agende uma demonstração personalizada, com os dados da sua própria operação.</p>
          <button type="button" className={styles.gold} data-large disabled={isExporting} onClick={download}>
            <IconDownload size={20} aria-hidden /> Baixar Apresentação PDF
          </button>
        </section>
      </main>
    </div>
  );
}

const Caption = ({ children }: { children: ReactNode }) => <p className={styles.caption}>{children}</p>;

/**
 * caption accepts any node because one band passes an icon with its text, while title and note are
 * plain strings.
 */
const BandHead = ({ caption, title, note }: { caption: ReactNode; title: string; note: string }) => (
  <div className={styles.bandHead}>
    <div>
      <p className={styles.smallCaption}>{caption}</p>
      <h2>{title}</h2>
    </div>
    <p>{note}</p>
  </div>
);

/**
 * The spread sets width 1200 and height 750 as attributes, from which the browser knows the 8:5
 * shape before the lazily loaded file arrives. Without them the text below would jump as pictures
 * come in while scrolling.
 */
const Screenshot = ({ src, alt }: { src: string; alt: string }) => (
  <img src={src} alt={alt} loading="lazy" {...PICTURE_SIZE} />
);

/**
 * The chapter is put in a data attribute and not in the text, so showing it is left to the
 * stylesheet. Taking a whole PresentationModule lets both layouts spread their module into it.
 */
const ModuleHead = ({ chapter, category, title, subtitle }: PresentationModule) => (
  <>
    <p className={styles.category} data-chapter={chapter}>
      {category}
    </p>
    <h3>{title}</h3>
    <p className={styles.subtitle}>{subtitle}</p>
  </>
);

/**
 * The layout for highlighted modules, and the one that shows the second picture, the metrics and
 * all four benefits. The first two are optional, and their blocks are left out when the module has
 * none.
 */
const Highlight = (module: PresentationModule) => (
  <article className={styles.highlight}>
    <div className={styles.pictures}>
      <div className={styles.frame} data-bracketed>
        <Screenshot src={module.image} alt={module.title} />
      </div>
      {module.imageSecondary && (
        <div className={styles.frame}>
          <Screenshot src={module.imageSecondary} alt={`${module.title} - vista alternativa`} />
        </div>
      )}
    </div>
    <div>
      <ModuleHead {...module} />
      <p>{module.description}</p>
      {module.metrics && (
        <dl className={styles.metrics}>
          {module.metrics.map(({ value, label }) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
      <ul className={styles.benefits}>
        {module.benefits.map((benefit) => (
          <li key={benefit}>
            <IconCheck size={18} aria-hidden /> {benefit}
          </li>
        ))}
      </ul>
    </div>
  </article>
);

/**
 * The compact layout: one picture and the first three of the four benefits. It ignores metrics and
 * imageSecondary, so setting them on a module without highlight changes nothing on the page.
 */
const ModuleCard = (module: PresentationModule) => (
  <article className={styles.card}>
    <div className={styles.cardPicture}>
      <Screenshot src={module.image} alt={module.title} />
    </div>
    <ModuleHead {...module} />
    <p>{module.description}</p>
    <ul className={styles.benefits}>
      {module.benefits.slice(0, 3).map((benefit) => (
        <li key={benefit}>
          <span aria-hidden>›</span> {benefit}
        </li>
      ))}
    </ul>
  </article>
);
