/*
 * Lists the buffs of one entity as lines of text. OnCharacterSwap fills the list from the entity's
 * buffs and UpdateBuffToView follows later changes, while the frame ticker fades the lines and
 * closes gaps. Lines of buffs with a duration wait for the buff to end; the others fade by
 * themselves.
 */
#include "screens/hud/widgets/hud_player_buff_display.h"

#include "combat/buffs/buff.h"
#include "combat/buffs/buff_events.h"
#include "combat/buffs/buff_sim_component.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/combat_sheets.h"
#include "core/host/service.h"

namespace Vantor {

namespace {

/// Canvas units from one line to the next.
constexpr float kLabelOffset = 30;
constexpr Color kPositiveBuffColor = {26 / 255.F, 193 / 255.F, 101 / 255.F, 1};
constexpr Color kNegativeBuffColor = {251 / 255.F, 30 / 255.F, 35 / 255.F, 1};

}  // namespace

HudPlayerBuffDisplay::HudPlayerBuffDisplay(ILabel& first_line)
    : first_line_(first_line), start_position_(first_line.GetLocalWorldPosition()) {
  // This label is only the model for the copies, which Initialize makes visible.
  first_line_.SetVisible(false);
  frames_.Start(
      [this](float dt) { lines_.ViewUpdate(dt, [this](size_t slot) { return GetPlace(slot); }); });
}

std::string HudPlayerBuffDisplay::GetBuffText(const BuffInfo& info) {
  const std::string_view text =
      Service::GetContentDatabase().GetString(info.Uid, BuffsColumnId::AppliedStringId, "");
  return text.empty() ? "" : Service::GetLang().Get(text);
}

const Color& HudPlayerBuffDisplay::GetBuffColor(const BuffInfo& info) {
  return info.IsPositive ? kPositiveBuffColor : kNegativeBuffColor;
}

void HudPlayerBuffDisplay::OnCharacterSwap(Entity* entity) {
  // Filling the list again for the same entity would repeat the brief lines of buffs without a
  // duration.
  if (entity && entity == entity_.Get()) return;
  entity_ = entity;
  lines_.RemoveAllAtOnce();
  const auto* buffs = entity_.Find<BuffSimComponent>();
  if (!buffs) return;
  for (const auto& buff : buffs->GetBuffs()) {
    // Durations of 0 and below both give a brief line.
    AddBuffToView(buff->GetInfo(), buff->GetDuration() > 0);
  }
}

void HudPlayerBuffDisplay::UpdateBuffToView(const BuffUpdateInfo& update) {
  if (!entity_ || update.Target != entity_.Get()) return;
  if (update.IsApplied()) {
    AddBuffToView(*update.Info, update.Duration > 0);
  } else if (PlayerBuffTextWrapper* line = lines_.FindActiveBuffText(update.Info->Uid)) {
    // Brief lines and lines that are already fading aren't found here, so they finish on their
    // own.
    line->Remove();
  }
}

void HudPlayerBuffDisplay::AddBuffToView(const BuffInfo& info, bool has_duration) {
  const std::string text = GetBuffText(info);
  // A buff with a duration that is applied again keeps its line, but gets a new one if the old
  // line is already fading. Without a duration, each application adds a line.
  if (text.empty() || (has_duration && lines_.FindActiveBuffText(info.Uid))) return;
  const Vector3 place = GetPlace(lines_.GetCount());
  lines_.Add([this] { return PlayerBuffTextWrapper(first_line_.CloneLabel()); })
      .Initialize(info.Uid, GetBuffColor(info), text, has_duration, place);
}

Vector3 HudPlayerBuffDisplay::GetPlace(size_t slot) const {
  // Slot 2 lies 60 canvas units below the start.
  return start_position_ + Vector3::Up() * (-kLabelOffset * static_cast<float>(slot));
}

}  // namespace Vantor
