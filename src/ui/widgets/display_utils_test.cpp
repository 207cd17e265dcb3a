/*
 * Checks how the widget helpers turn ids of items, roles and arena rewards into sprites, names and
 * ranks. The first test loads a real template and atlas and inspects the filled elements; the
 * others compare plain return values. Each test keeps a `TestScreens` alive until its end, in the
 * last two only for the effect of its existence.
 */
#include <gtest/gtest.h>

#include "game/game_service.h"
#include "platform/ui/sprite.h"
#include "testing/test_screens.h"
#include "ui/bindings/template_reward_elements.h"
#include "ui/framework/screen_base.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/atlas_manager.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/item_client_utils.h"

namespace Vantor {
namespace {

TEST(ItemClientUtils, ShowsAPortraitForHeroItemsAndAnIconForOtherItems) {
  TestScreens screens;
  TemplateLoader<TemplateRewardElements> loader;
  loader.Load({});
  const AtlasHold atlas =
      GameService::Get().AtlasManager->LoadAtlas(AtlasName::SHARED_UNCOMPRESSED);
  // Both loads finish later, and the item can't be created or its sprites compared before that.
  screens.WaitFor([&] { return loader.IsLoaded() && atlas.IsLoaded(); });
  OwnedItems items;
  auto& reward = static_cast<TemplateRewardElements&>(items.Add(loader.InstantiateTemplateItem()));
  const TemplateCharacterDatatapeElements& hero = reward.GetRewardDatatapeTemplate().GetInstance();

  struct Case {
    const char* item;
    bool is_of_a_hero;
    const char* sprite;
  };
  // The same reward is filled three times with the hero item first, so the later cases also check
  // that the portrait is hidden again.
  for (const Case& c :
       {Case{"shard_rook", true, "PortraitRook"}, Case{"item_cur_soft", false, "IconPenny"},
        Case{"upgrade_weapon", false, "IconUpgradeWeapon"}}) {
    SCOPED_TRACE(c.item);
    ItemClientUtils::SetItemSprites(reward, c.item);
    EXPECT_EQ(reward.GetRewardDatatapeTemplate().IsVisible(), c.is_of_a_hero);
    EXPECT_EQ(reward.GetRewardItemImage().IsVisible(), !c.is_of_a_hero);
    const ISpriteImage& image =
        c.is_of_a_hero ? hero.GetCharacterPortraitImage() : reward.GetRewardItemImage();
    EXPECT_EQ(image.GetSprite()->GetName(), c.sprite);
  }
  // The hero element is still as "shard_rook" left it, which holds only while other items leave
  // its border alone.
  EXPECT_EQ(hero.GetBorderImage().GetSprite()->GetName(), "RarityHeroicBorderSmall");
  EXPECT_FALSE(hero.GetChevronImage().IsVisible());
  // Catches problems that are merely logged, such as a rarity without art.
  EXPECT_EQ(screens.GetWarnings(), std::vector<std::string>{});
}

TEST(CharacterRoleUtils, FindsRolesByExactNameAndListsTheirAdvantages) {
  const TestScreens screens;
  EXPECT_EQ(CharacterRoleUtils::GetSpriteName("sentinel"), "IconRoleSentinel");
  // The capital letter makes this an unknown role, because roles are matched by case.
  EXPECT_EQ(CharacterRoleUtils::GetDisplayName("Sentinel"), "");
  EXPECT_EQ(CharacterRoleUtils::GetOrderedRoleAdvantage("gunslinger"),
            (std::vector<std::string_view>{"enforcer", "sentinel"}));
  // An empty role must give an empty list and not reach the code that capitalizes the first
  // letter, which would throw.
  EXPECT_TRUE(CharacterRoleUtils::GetOrderedRoleAdvantage("").empty());
}

TEST(ArenaClientUtils, ReadsWhetherARewardIsForOneRankOrARange) {
  using ArenaClientUtils::RewardTier;
  const TestScreens screens;
  // A tier holds the first and last rank: {1, 1} is a single rank, {2, 10} a range.
  EXPECT_EQ(ArenaClientUtils::GetEventRewardTier("season_lights_new_1"), (RewardTier{1, 1}));
  EXPECT_EQ(ArenaClientUtils::GetEventRewardTier("season_lights_new_2"), (RewardTier{2, 10}));
  EXPECT_THROW(ArenaClientUtils::GetEventRewardTier("no_such_reward"), ArgumentException);
}

}  // namespace
}  // namespace Vantor
