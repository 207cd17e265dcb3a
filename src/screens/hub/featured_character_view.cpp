#include "screens/hub/featured_character_view.h"

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "game/game_service.h"
#include "platform/text/text.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/arena_rules.h"
#include "screens/home/home_screens.h"
#include "teams/character_utils.h"
#include "ui/widgets/ui_utils.h"
#include "ui/widgets/ui_vfx_manager.h"

namespace Vantor {

FeaturedCharacterView::FeaturedCharacterView(GameScreen<MainMenuElements>& screen)
    : ScreenSubView(screen),
      figure_(CharacterGeometryControlWrapper::CHARACTER_DETAILS_LIGHTPACK_UID,
              "GEOMCTRL_FOV_CHARACTERDETAILSSCREEN", /*allow_manipulation=*/false) {
  const MainMenuElements& elements = GetElements();
  elements.GetBtnFeaturedLabel().SetText(GetText(StringId::UI_FEATURED_BATTLE));
  elements.GetFeaturedButton().OnClick = [] { SendClientEvent(EventId::ArenaBattleButtonClicked); };
  figure_.Initialize(elements.GetFeaturedFigureImage(), /*require_lighting=*/true,
                     [this](bool is_lit) {
                       is_lit_ = is_lit;
                       ShowFigure();
                     });
  RefreshFeaturedCharacter();
  events_.OnClient(EventId::ArenaDataRefreshed, [this] {
    if (LoadFeaturedCharacter() && GetParentScreen()->IsVisible()) ShowFeaturedCharacter();
  });
}

void FeaturedCharacterView::OnVisibilityChanged(bool is_visible) {
  if (is_visible) {
    LoadFeaturedCharacter();
    return ShowFeaturedCharacter();
  }
  figure_.Hide();
  if (const auto& effects = GameService::Get().UIVfxManager) {
    effects->RemoveAllVfx(*GetParentScreen());
  }
}

void FeaturedCharacterView::ShowFeaturedCharacter() {
  has_come_ = false;
  ShowEffects();
  if (arena_event_id_.empty()) return;
  figure_.Show(
      Service::GetContentDatabase().GetString(arena_event_id_, EventsColumnId::FeaturedChar, ""),
      /*is_idle=*/true, [this] {
        has_come_ = true;
        ShowFigure();
      });
}

void FeaturedCharacterView::ShowFigure() const {
  GetElements().GetFeaturedFigureImage().SetVisible(has_come_ && is_lit_);
}

void FeaturedCharacterView::ShowEffects() const {
  UIVfxManager& effects = *GameService::Get().UIVfxManager;
  GameScreenBase& hub = *GetParentScreen();
  effects.RemoveAllVfx(hub);
  if (arena_event_id_.empty()) return;
  const Row& event = Service::GetContentDatabase().GetRow(SheetId::Events, arena_event_id_);
  IElement& at_hero = GetElements().GetAttFeaturedcharVfxElement();
  // An event without a position leaves the effect where it is.
  const auto place = event.GetIntArray(EventsColumnId::FeaturedCharVfxPos);
  if (place.size() >= 2) {
    at_hero.SetLocalWorldPosition({static_cast<float>(place[0]), static_cast<float>(place[1]),
                                   at_hero.GetLocalWorldPosition().Z});
  }
  const auto add = [&](const Column& effect, IElement& element) {
    effects.AddVfxElement(hub, event.GetString(effect, ""), element, {.ScaleToScreenSize = true});
  };
  add(EventsColumnId::FeaturedCharVfxName, at_hero);
  add(EventsColumnId::FeaturedCharCornerVfxName, GetElements().GetAttCornerVfxElement());
}

bool FeaturedCharacterView::LoadFeaturedCharacter() {
  const std::optional<TarvoShared::EventResult> event = PlayerMetaUtils::GetArenaEventDetails();
  const std::string event_id = event ? std::string(event->EventId) : "";
  if (event_id == arena_event_id_) return false;
  // Removes the old hero and his picture before the new picture loads.
  arena_event_id_.clear();
  figure_.Hide();
  RefreshFeaturedCharacter();
  atlas_ = {};
  arena_event_id_ = event_id;
  if (event) {
    atlas_ = UIUtils::LoadFeaturedCharacterAtlas(UIUtils::GetFeaturedCharacterAtlasName(event_id),
                                                 [this] { RefreshFeaturedCharacter(); });
  }
  return true;
}

void FeaturedCharacterView::RefreshFeaturedCharacter() const {
  const MainMenuElements& elements = GetElements();
  const bool has_event = !arena_event_id_.empty();
  elements.GetFeaturedElement().SetVisible(has_event);
  elements.GetFeaturedButton().SetVisible(FindHomeScreen(ScreenTypes::Arena) != nullptr);
  if (!has_event) return;

  const Row& event = Service::GetContentDatabase().GetRow(SheetId::Events, arena_event_id_);
  const std::string_view hero = event.GetString(EventsColumnId::FeaturedChar, "");
  elements.GetFeaturedItemLabel().SetText(Text::ToUpper(GetText(Format("name_{0}", hero))));
  elements.GetFeaturedDescriptionLabel().SetText(
      GetText(event.GetString(EventsColumnId::FeaturedCharSourceId, "")));
  UIUtils::SetFeaturedCharacterSprite(arena_event_id_, elements.GetFeaturedCharacterImage());
  elements.GetFeaturedCharacterImage().SetVisible(CharacterUtils::GetAssetName(hero).empty());
}

}  // namespace Vantor
