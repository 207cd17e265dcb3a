#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/vantor.h"
#include "platform/scenes/ref.h"
#include "platform/system/lifetime.h"
#include "ui/framework/elements.h"

namespace Vantor {

namespace TarvoShared {
struct CharacterData;
}

/// Shows that a character is tired, and offers to heal it for energy.
class CharacterRewardReadinessWrapper final : public DataObject {
 public:
  /// `image` may be null; its animator gets "Show" for a tired character and "Hide" for a rested
  /// one. `label` and `icon` show the price on `button`.
  CharacterRewardReadinessWrapper(ISpriteImage* image, IButton& button, ILabel& label,
                                  ISpriteImage& icon, std::function<void()> on_heal = {});
  CharacterRewardReadinessWrapper(const CharacterRewardReadinessWrapper&) = delete;
  CharacterRewardReadinessWrapper& operator=(const CharacterRewardReadinessWrapper&) = delete;

  /// Where the player is when he heals a hero, for statistics.
  void SetContext(std::string_view heal_context) { heal_context_ = heal_context; }
  /// Null counts as rested, and leaves the button as it is.
  void Update(const TarvoShared::CharacterData* character);
  void RefreshImage(bool is_reward_eligible) const;
  void RefreshImage(const TarvoShared::CharacterData* character) const;

 private:
  void OnButtonClicked();
  void HealCharacter();

  const Ref<ISpriteImage> image_;
  const Ref<IButton> button_;
  const Ref<ILabel> label_;
  const Ref<ISpriteImage> icon_;
  const std::function<void()> on_heal_;
  std::string heal_context_;
  /// Only the uid, since a reply of the backend may replace the character's record.
  std::string character_uid_;
  Lifetime lifetime_;
};

}  // namespace Vantor
