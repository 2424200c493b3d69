import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { type PermissionKey } from '../../../domain/permissions.ts';
import { ClientConfigService } from '../../core/config/client-config-service.ts';
import { TranslationService } from '../../core/i18n/translation-service.ts';
import { type RouteRules } from '../../core/session/guards.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { ShopProfileService } from '../../core/shop/shop-profile-service.ts';
import { type ArticleText, HELP_CATEGORIES, type HelpArticle, type HelpTarget } from './article.ts';
import { helpArticles } from './articles.ts';
import { SHOP_EXAMPLES } from './shop-examples.ts';

interface ShownStep {
  text: string;
  /** What "Show me" beside the step leads to. */
  target?: HelpTarget;
  /** It is on a screen that this user may not open. */
  isBarred?: boolean;
}

/** The articles as this user, in this kind of shop, reads them. */
@Injectable({ providedIn: 'root' })
export class HelpCatalogue {
  private readonly config = inject(ClientConfigService);
  private readonly permissions = inject(PermissionsService);
  private readonly routes = inject(Router).config;
  private readonly shop = inject(ShopProfileService);
  private readonly translation = inject(TranslationService);

  visibleArticles(): HelpArticle[] {
    return helpArticles.filter(article => this.isVisible(article));
  }

  article(id: string): HelpArticle | undefined {
    return helpArticles.find(article => article.id === id);
  }

  related(article: HelpArticle, count = 2): HelpArticle[] {
    return this.visibleArticles()
      .filter(({ id, category }) => category === article.category && id !== article.id)
      .slice(0, count);
  }

  topics(): { category: HelpArticle['category']; articles: HelpArticle[] }[] {
    const visible = this.visibleArticles();
    return HELP_CATEGORIES.map(category => ({
      category,
      articles: visible.filter(article => article.category === category),
    })).filter(({ articles }) => articles.length);
  }

  /** In the current language, with examples from this kind of shop. */
  text(article: HelpArticle): ArticleText {
    const language = this.translation.language();
    const text = article[language];
    const examples = article.shopExample && SHOP_EXAMPLES[this.config.get().storeType ?? '']?.[language];
    if (!examples) return text;
    const adapt = (text: string) =>
      examples.reduce((adapted, [generic, own]) => adapted.replaceAll(generic, own), text);
    return { ...text, steps: text.steps.map(adapt), ...(text.tip && { tip: adapt(text.tip) }) };
  }

  /** Leaves out the steps on screens that this kind of shop doesn't have. */
  steps(article: HelpArticle): ShownStep[] {
    const links = article.stepLinks ?? [];
    return this.text(article)
      .steps.map((text, index) => ({ text, target: links[index] }))
      .filter(({ target }) => !target || this.exists(target.route))
      .map(step =>
        !step.target || this.mayOpen(step.target.route) ? step : { text: step.text, isBarred: true },
      );
  }

  mayOpen(route: HelpTarget['route']): boolean {
    const rules: RouteRules = this.routes.find(({ path }) => `/${path}` === route)?.data ?? {};
    const needed = [rules.permission ?? []].flat() as PermissionKey[];
    return !needed.length || needed.some(permission => this.permissions.hasPermission(permission));
  }

  private isVisible({ adminOnly, permission, feature, route }: HelpArticle): boolean {
    return (
      (!adminOnly || this.permissions.isAdmin()) &&
      (!permission || this.permissions.hasPermission(permission)) &&
      (!feature || this.config.isFeatureEnabled(feature)) &&
      (!route || this.exists(route))
    );
  }

  private exists(route: HelpTarget['route']): boolean {
    const leadsOn = route === '/products' && !!this.shop.profile.productsRedirect;
    return leadsOn || !this.shop.hidesRoute(route.slice(1));
  }
}
