#pragma once

#include <memory>
#include <utility>

#include "core/collections/pool.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "ui/bindings/template_character_card_elements.h"
#include "ui/bindings/template_character_datatape_elements.h"
#include "ui/bindings/template_meter_char_elements.h"
#include "ui/bindings/template_reward_card_elements.h"
#include "ui/bindings/template_squad_portrait_elements.h"
#include "ui/bindings/vfx_btn_rank_up_elements.h"
#include "ui/framework/ui_bundle.h"

namespace Vantor {

/// A pool of items that many screens show by the dozen. A returned item is hidden and loses its
/// tags; take it out of its list first.
template <class T>
class ElementPool final : public Pool<T> {
 public:
  ElementPool() : Pool<T>([this] { return GenerateObject(); }) {}

  /// Loads the template, without which the pool can't create items. Needed again after `Clear`.
  /// `on_done` never runs within this call.
  void LoadItemTemplate(std::function<void(bool is_loaded)> on_done) {
    if (item_template_) {
      return Debug::LogWarning("Tried to set an item template that was already set!");
    }
    item_template_ = std::make_unique<TemplateLoader<T>>();
    item_template_->Load(std::move(on_done));
  }
  /// Null until the template has loaded.
  const TemplateLoader<T>* GetItemTemplate() const {
    return item_template_ && item_template_->IsLoaded() ? item_template_.get() : nullptr;
  }

  /// Unloads the template too.
  void Clear() override {
    item_template_.reset();
    Pool<T>::Clear();
  }

 private:
  std::unique_ptr<T> GenerateObject() const {
    if (GetItemTemplate()) return item_template_->InstantiateTemplateItem();
    throw InvalidOperationException("Tried to generate an element when the item template is null!");
  }

  std::unique_ptr<TemplateLoader<T>> item_template_;
};

/// Borrows an item from a pool, and returns it at the latest in the destructor.
template <class T>
class BorrowedItem {
 public:
  explicit BorrowedItem(ElementPool<T>& pool) : pool_(pool) {}
  BorrowedItem(const BorrowedItem&) = delete;
  BorrowedItem& operator=(const BorrowedItem&) = delete;
  ~BorrowedItem() { Return(); }

  /// Makes a borrowed item fill `place`. Further calls change nothing until `Return`.
  const T& PutInto(IElement& place) {
    if (!item_) {
      item_ = pool_.GetFromPool();
      place.AddChildElement(item_->GetElement(0));
      EngineUtils::ResetUIPosition(item_->GetRoot());
    }
    return *item_;
  }
  void Return() {
    if (item_) pool_.ReturnToPool(std::exchange(item_, nullptr));
  }

 private:
  ElementPool<T>& pool_;
  T* item_ = nullptr;
};

/// The item pools. The home menus load all item templates, and fill most pools.
class ElementPoolManager {
 public:
  ElementPool<VfxBtnRankUpCardElements> VfxBtnRankUpCardElementsPool;
  ElementPool<TemplateCharacterCardElements> TemplateCharacterCardElementsPool;
  ElementPool<TemplateRewardCardElements> TemplateRewardCardElementsPool;
  ElementPool<TemplateMeterCharElements> TemplateMeterCharElementsPool;
  ElementPool<TemplateCharacterDatatapeElements> TemplateCharacterDatatapeElementsPool;
  ElementPool<TemplateSquadPortraitElements> TemplateSquadPortraitElementsPool;

  void VisitPools(auto&& visit) {
    visit(VfxBtnRankUpCardElementsPool);
    visit(TemplateCharacterCardElementsPool);
    visit(TemplateRewardCardElementsPool);
    visit(TemplateMeterCharElementsPool);
    visit(TemplateCharacterDatatapeElementsPool);
    visit(TemplateSquadPortraitElementsPool);
  }
  void ClearPools();
};

}  // namespace Vantor
