/*
 * Holds the loaders for the templates that shop cards are built from, all bound to the one screen
 * passed to the constructor. The card and item loaders are open to callers, while the effect
 * loaders sit in a private tuple and are reached by asset name through `InstantiateVfx`, which
 * hands the new elements to the caller.
 */
#pragma once

#include <memory>
#include <string_view>
#include <tuple>

#include "core/vantor.h"
#include "ui/bindings/template_item_datatape_elements.h"
#include "ui/bindings/template_reward_h_desc_elements.h"
#include "ui/bindings/template_store_card_double_elements.h"
#include "ui/bindings/template_store_card_tall_elements.h"
#include "ui/bindings/template_store_datatape_pack_elements.h"
#include "ui/bindings/template_store_datatapes_elements.h"
#include "ui/bindings/template_vfx_storecard_elements.h"
#include "ui/framework/ui_bundle.h"

namespace Vantor {

/// The templates for the cards of a shelf. The screen that shows the shelf owns them.
struct ShopTemplates {
  explicit ShopTemplates(IScreen& screen)
      : TallCard(screen),
        DoubleCard(screen),
        DatatapeCard(screen),
        DatatapeItem(screen),
        DatatapePackCard(screen),
        BundleItem(screen),
        vfx_(screen, screen, screen, screen, screen) {}

  TemplateLoader<TemplateStoreCardTallElements> TallCard;
  TemplateLoader<TemplateStoreCardDoubleElements> DoubleCard;
  TemplateLoader<TemplateStoreDatatapesElements> DatatapeCard;
  TemplateLoader<TemplateItemDatatapeElements> DatatapeItem;
  TemplateLoader<TemplateStoreDatatapePackElements> DatatapePackCard;
  TemplateLoader<TemplateRewardHDescElements> BundleItem;

  /// Creates the effect of a tall card's picture from the asset `name`; null if there is none.
  std::unique_ptr<GeneratedElements> InstantiateVfx(std::string_view name) const {
    std::unique_ptr<GeneratedElements> vfx;
    // The fold compares the name with that of each loader in the tuple, so a loader added to
    // `vfx_` takes part without a change here. Both branches are cast to void because the
    // conditional operator needs matching types.
    std::apply(
        [&](const auto&... loaders) {
          ((loaders.GetAssetName() == name ? void(vfx = loaders.InstantiateTemplateItem())
                                           : void()),
           ...);
        },
        vfx_);
    return vfx;
  }

 private:
  // The constructor passes one screen per element, so its arguments must match the number of
  // loaders.
  std::tuple<TemplateLoader<TemplateVfxStorecardCrateSmallElements>,
             TemplateLoader<TemplateVfxStorecardCrateMediumElements>,
             TemplateLoader<TemplateVfxStorecardCrateLargeElements>,
             TemplateLoader<TemplateVfxStorecardCurrHardElements>,
             TemplateLoader<TemplateVfxStorecardCurrSoftElements>>
      vfx_;
};

}  // namespace Vantor
