// The odds of winning a mission with a hero who has just the suggested power. Simulated people of
// three skills try it, with mouse and keys. For balancing, VANTOR_ODDS names missions, heroes,
// skills, seeds and optionally ranks; each fight prints a line, and takes some seconds:
//
//   VANTOR_ODDS="mission_demand_2 charTansy charRook good 1 2 3 rank1" ./test play_odds

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <deque>
#include <iostream>
#include <map>
#include <random>

#include "backend/args/character_args.h"
#include "backend/client/connection/tarvo_context.h"
#include "battle/flow/campaign_battle_manager.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/utils/sim_rand.h"
#include "core/utils/string_utils.h"
#include "entities/characters/character_component.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/zones/interactables.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "match/battle_context.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/battle_result.h"
#include "player_model/model/character_data.h"
#include "player_model/rules/character_stats.h"
#include "teams/character_utils.h"
#include "testing/play/hands.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/sample_files.h"

namespace Vantor {
namespace {

using TarvoShared::CharacterData;

struct Skill {
  // FindSkill looks a skill up by this name, and Look compares it with "middling" to decide who
  // shoots at the booth only part of the time, so a renamed skill can change how it plays.
  std::string_view Name;
  /// Seconds until the player reacts to what he sees.
  double Reaction;
  /// The standard deviation on a screen that is 750 pixels high.
  float AimErrorInPixels;
  /// Releases the trigger before the weapon overheats, uses the ability, and runs from thrown
  /// objects.
  bool IsCareful;
  // After losing more than a tenth of his health within a short while, he stops firing for 1.5
  // seconds and taps 's'; see IsResting.
  bool DucksWhenHurt;
};

constexpr Skill kSkills[] = {
    {"beginner", 0.4, 18, false, false},
    {"middling", 0.3, 12, true, false},
    {"good", 0.22, 7, true, true},
};

// Turns spans in seconds into counts of frame_, which is the only clock that Person uses.
constexpr double kFramesPerSecond = 1 / ScriptedPlayer::FRAME_SECONDS;

Entity& GetHero() { return *GameService::GetView().LocalPlayerCharacter.Get(); }
const std::string& GetUid(const Entity& who) { return who.Get<CharacterComponent>()->CharacterUid; }

// FindEnemy casts its ray to this same point, so an enemy counts as open exactly if the spot that
// is aimed at can be hit.
Vector3 GetChest(const Entity& enemy) {
  return CharacterUtils::GetEntityTargetPosition(enemy) + Vector3{0, 0.2F, 0};
}

/// A simulated player, who follows the briefing as well as his skill allows.
class Person {
 public:
  // Keeps a reference to the skill and a view of the mission's name, so both must outlive the
  // person. The seed fixes the sequence of aiming errors.
  Person(ScriptedPlayer& player, const Skill& skill, std::string_view mission, uint32_t seed)
      : player_(player), skill_(skill), mission_(mission), hands_(player), chance_(seed) {
    // Damage whose source is missing or is no character leaves the name as it was, so this is the
    // last character who hurt the hero, and empty if none did.
    events_.OnClient(EventId::EntityDamaged, [this](const EntityDamagedEventInfo& info) {
      if (info.Attacked != &GetHero()) return;
      if (info.Source && info.Source->Get<CharacterComponent>()) last_blow_ = GetUid(*info.Source);
    });
    // Stays set until Look takes it, so a shot that falls between two looks is not lost. Each shot
    // of a cabinet counts, wherever it was aimed.
    events_.OnClient(EventId::WeaponShotFired, [this](const Entity& who) {
      is_thrown_at_ = is_thrown_at_ || GetUid(who) == "charCabinet";
    });
  }

  /// Plays until the mission has ended, and returns how many seconds that took.
  int PlayToTheEnd() {
    hands_.TakeUpArms();
    while (!BattleManager::HasMissionEnded()) Act();
    // The last Act may have left the trigger pressed.
    hands_.HoldTrigger(false);
    player_.ReleaseMouse();
    return static_cast<int>(frame_ / kFramesPerSecond);
  }

  const std::string& GetLastBlow() const { return last_blow_; }
  // Takes the newest impression, not the delayed one that the player acts on. There is none before
  // the first Act, so call this only after the mission has been played.
  float GetHealth() const { return impressions_.back().Health; }

 private:
  /// What the player perceives in a frame.
  struct Impression {
    // A handle rather than a pointer, since the impression is used some frames after it was made;
    // Act tests it before aiming.
    EntityHandle Enemy = {};
    /// A point to shoot at, in place of an enemy.
    std::optional<Vector3> Mark = {};
    // Nothing stands between the hero's eye and the chest of Enemy. Stays false while there is a
    // Mark.
    bool CanBeHit = false;
    // With a Mark, the reticle is close to it; otherwise the weapon's target is a character, who
    // need not be Enemy.
    bool IsUnderReticle = false;
    /// Only cabinets still guard the wheel, and the hero stands beside it.
    bool IsWheelFree = false;
    bool IsThrownAt = false;
    bool IsHot = false;
    float Health = 1;
  };

  void Act();
  Impression Look();
  Entity* FindEnemy(bool& can_be_hit) const;
  std::optional<Vector3> FindBooth() const;
  bool AreOnlyCabinetsLeft() const;
  bool IsResting(const Impression& now);
  void Sidestep();
  void Tap(int key);

  ScriptedPlayer& player_;
  const Skill& skill_;
  const std::string_view mission_;
  Hands hands_;
  std::mt19937 chance_;
  EventObservers events_;
  std::string last_blow_;
  bool is_thrown_at_ = false;

  // Oldest first: Act follows the front, while Look adds to the back.
  std::deque<Impression> impressions_;
  // The choice of the previous look. FindEnemy only compares its address, to favour the same enemy
  // again, and never follows it, as it may be outdated by then.
  Entity* enemy_ = nullptr;
  Vector2 aim_error_;
  // Remembered between frames because firing stops and resumes at different heats; see Look.
  bool is_cooling_ = false;
  bool goes_left_ = false;
  // The health with which IsResting compares, renewed every 30 frames.
  float health_ = 1;
  // The key that Tap pressed and the next Act releases, or 0.
  int tapped_ = 0;
  int frame_ = 0;
  int rests_until_ = 0;
  // This and last_run_ start at 0, so the player does not run during the first 8 seconds.
  int last_seen_enemy_ = 0;
  int last_run_ = 0;
};

void Person::Act() {
  // The queue grows until it covers the reaction time, then loses one impression per frame. If a
  // second had 60 frames, a reaction of 0.3 seconds would be 18 of them, and the front would be
  // what was seen 18 frames ago. Until the queue is full, the player keeps acting on his very
  // first look. The front is copied because it may be removed right away.
  impressions_.push_back(Look());
  const Impression now = impressions_.front();
  if (std::ssize(impressions_) > skill_.Reaction * kFramesPerSecond) impressions_.pop_front();
  // Must come before anything below that taps, since Tap ignores a key while another is down. Thus
  // a key is held from one Act to the next.
  if (tapped_ != 0) player_.ReleaseKey(std::exchange(tapped_, 0));
  // An error lasts for 15 frames, so that the aim is off for a moment instead of trembling around
  // the right point. It is a fraction of the screen's height: 18 pixels become 18 / 750 = 0.024.
  if (frame_++ % 15 == 0) {
    std::normal_distribution<float> error(0, skill_.AimErrorInPixels / 750);
    aim_error_ = {error(chance_), error(chance_)};
  }

  // Call this once per frame, as it also updates the rest and the remembered health.
  const bool is_resting = IsResting(now);
  if (is_resting && frame_ % 15 == 0) Tap('s');
  if (now.IsUnderReticle || now.CanBeHit) last_seen_enemy_ = frame_;
  // After a run the player stays for a while, or he would never shoot.
  const bool has_stayed = frame_ - last_run_ > 8 * kFramesPerSecond;
  const bool is_lost = frame_ - last_seen_enemy_ > 8 * kFramesPerSecond;
  // Someone who has had nothing to shoot at for 8 seconds moves on, whatever his skill; only
  // careful players also run from thrown objects. Beside a free wheel the hero stays, or he would
  // leave it.
  if (has_stayed && !now.IsWheelFree && (is_lost || (skill_.IsCareful && now.IsThrownAt))) {
    Sidestep();
    last_run_ = frame_;
  } else if (skill_.IsCareful && now.IsUnderReticle && !is_resting && frame_ % 30 == 0) {
    // Tried every 30 frames while a target is under the reticle, without asking whether the
    // ability is ready. Being the other branch of a run, it doesn't compete with it for the single
    // key.
    Tap('e');
  }
  hands_.Fire(now.IsUnderReticle && !is_resting);
  if (now.Mark) return hands_.AimAt(*now.Mark, aim_error_);
  // The player reacts late to a new enemy, but then follows his current position.
  now.Enemy ? hands_.AimAt(GetChest(*now.Enemy.Get()), aim_error_) : player_.Step();
}

bool Person::IsResting(const Impression& now) {
  // With 0.8 remembered, a health of 0.68 starts a rest, but 0.72 does not. While the loss still
  // shows, each frame moves the end of the rest further away.
  if (skill_.DucksWhenHurt && now.Health < health_ - 0.1F) {
    rests_until_ = frame_ + static_cast<int>(1.5 * kFramesPerSecond);
  }
  // Comes after the comparison, or a loss seen in this very frame would be forgotten.
  if (frame_ % 30 == 0) health_ = now.Health;
  return now.IsWheelFree || now.IsHot || frame_ < rests_until_;
}

Person::Impression Person::Look() {
  Impression seen;
  const Entity& hero = GetHero();
  const auto& weapon = *hero.Get<WeaponSimComponent>();
  // Two limits keep a careful player from switching at every shot: he stops above 0.8 and resumes
  // below 0.5. At 0.7 he goes on with what he was doing, firing as it heats up and waiting as it
  // cools. The others wait only while the weapon itself forces them to.
  if (weapon.IsCoolingFromHeat() || (skill_.IsCareful && weapon.GetHeatPercentage() > 0.8F)) {
    is_cooling_ = true;
  } else if (!skill_.IsCareful || weapon.GetHeatPercentage() < 0.5F) {
    is_cooling_ = false;
  }
  seen.IsHot = is_cooling_;
  seen.Health = hero.Get<HealthSimComponent>()->GetPercentHealth();
  seen.IsThrownAt = std::exchange(is_thrown_at_, false);
  seen.IsWheelFree = mission_.starts_with("mission_demand_1") && AreOnlyCabinetsLeft() &&
                     hero.Get<InteractableSimComponent>()->GetCurrent() != nullptr;

  // The middling player turns from the booth to the enemies and back every 300 frames; the others
  // stay with the booth until FindBooth has nothing left to return.
  const bool shoots_booth = skill_.Name != "middling" || frame_ % 600 < 300;
  seen.Mark = mission_.starts_with("mission_bell_2") && shoots_booth ? FindBooth() : std::nullopt;
  if (seen.Mark) {
    // The player fires at the visible point, even if he can't hit anything there.
    const auto way = Hands::GetWayOnScreen(*seen.Mark);
    seen.IsUnderReticle = way && Length(*way) < 0.06F;
    return seen;
  }
  enemy_ = FindEnemy(seen.CanBeHit);
  if (!enemy_) return seen;
  seen.Enemy = enemy_;
  const Entity* target = hero.Get<TargetSimComponent>()->GetTarget();
  seen.IsUnderReticle = target && target->Get<CharacterComponent>();
  return seen;
}

/// Cabinets still fire, but don't keep the hero from turning the wheel.
bool Person::AreOnlyCabinetsLeft() const {
  // Also true if nobody is left at all.
  return std::ranges::none_of(
      GameService::GetSim().BattleContext->GetNonPlayerCharacters(), [](const EntityHandle& who) {
        return !CharacterUtils::IsCharacterDead(*who.Get()) && GetUid(*who.Get()) != "charCabinet";
      });
}

/// The best enemy to aim at: mostly one who can be hit and is near the reticle.
Entity* Person::FindEnemy(bool& can_be_hit) const {
  const Entity& hero = GetHero();
  const Vector3 eye = hero.Get<LocationSimComponent>()->GetPosition() + Vector3{0, 1.7F, 0};
  Entity* best = nullptr;
  float least = 1000;
  const bool wears_both_down = mission_.starts_with("mission_demand_3");
  for (const EntityHandle& handle : GameService::GetSim().BattleContext->GetNonPlayerCharacters()) {
    Entity& enemy = *handle.Get();
    if (CharacterUtils::IsCharacterDead(enemy)) continue;
    const Vector3 chest = GetChest(enemy);
    const auto way = Hands::GetWayOnScreen(chest);
    const auto hit = TargetingUtils::RaycastForTarget(hero, eye, chest - eye);
    const bool is_open = hit && hit->Entity == &enemy;
    // The lowest sum wins. An open enemy at distance 0.4 gets 0.4, a hidden one at 0.1 gets 10.1,
    // and an open but invulnerable one at 0.1 gets 20.1. The present enemy's bonus of 0.5 prevents
    // flickering between two who are about equally near. Where both must be worn down, the
    // healthier one is preferred: at equal distance the player changes over once the other has
    // more health by over a sixth, as 3 / 6 = 0.5.
    const float order =
        (way ? Length(*way) : 3) + (is_open ? 0 : 10) +
        (enemy.Get<HealthSimComponent>()->IsInvulnerable() ? 20 : 0) -
        (wears_both_down ? 3 * enemy.Get<HealthSimComponent>()->GetPercentHealth() : 0) -
        (&enemy == enemy_ ? 0.5F : 0);
    if (order >= least) continue;
    least = order;
    best = &enemy;
    // Written only along with a new best, so the caller's value remains if there is no living
    // enemy.
    can_be_hit = is_open;
  }
  return best;
}

/// The visible position of the tollbooth's barrier, then of its roof and walls; none once all have
/// been destroyed.
std::optional<Vector3> Person::FindBooth() const {
  // The order is that of the attack. The points are returned as they stand, without adding the
  // position of the booth, so they must be changed if it is moved on the map.
  constexpr std::pair<std::string_view, Vector3> kParts[] = {{"piece_booth_barrier", {2.2F, 1, 0}},
                                                             {"piece_booth_roof", {0, 2.9F, 0}},
                                                             {"piece_booth_walls", {0, 1.2F, 0}}};
  for (const EntityHandle& object :
       GameService::GetSim().Map->GetDynamicObjectManager().GetEntities()) {
    const auto* booth = object.Find<DamageableSimComponent>();
    if (!booth || booth->GetRootObjectName() != "tollbooth") continue;
    for (const auto& [uid, place] : kParts) {
      if (EntityHandle(booth->FindPiece(uid)).Find<HealthSimComponent>()->IsAlive()) return place;
    }
  }
  return std::nullopt;
}

void Person::Sidestep() {
  const auto& nodes = *GetHero().Get<NodeMovementComponent>();
  const auto is_open = [&] {
    return nodes.IsDirectionAvailable(goes_left_ ? NodeLinkType::Left : NodeLinkType::Right);
  };
  // Keeps to one side until the way is closed, then turns round. The new side is not checked
  // before the key is pressed.
  if (!is_open()) goes_left_ = !goes_left_;
  Tap(goes_left_ ? 'a' : 'd');
}

void Person::Tap(int key) {
  if (tapped_ != 0) return;
  player_.HoldKey(tapped_ = key);
}

/// A hero of at least this power: raises levels first, then single tiers.
CharacterData GetHeroOfPower(int power, int rank) {
  // Slots that are open at this level start at tier 1, and locked ones stay at 0.
  const auto make = [rank](int level) {
    CharacterData hero;
    hero.Rank = rank;
    hero.Level = level;
    for (int slot = 0; slot < CharacterData::SLOT_COUNT; slot++) {
      (*hero.SlotTiers)[slot] = TarvoShared::CharacterStatsUtils::HasSlotAt(level, slot) ? 1 : 0;
    }
    return hero;
  };
  // Stops at the last level before the power would be exceeded, so the next level is known to be
  // above it.
  int level = 1;
  while (make(level + 1).GetPowerLevel() <= power) level++;
  CharacterData hero = make(level);
  // Raises one slot at a time and checks the power before each step: three open slots go from 1,
  // 1, 1 to 2, 1, 1, then 2, 2, 1. This keeps the excess small. No tier goes beyond the hero's
  // level.
  for (int tier = 2; tier <= level; tier++) {
    for (int32_t& slot : *hero.SlotTiers) {
      if (hero.GetPowerLevel() >= power) return hero;
      if (slot > 0) slot = tier;
    }
  }
  // The very last raise has not been checked in the loop. If even full tiers are too weak, the
  // next level suffices with slots at tier 1.
  return hero.GetPowerLevel() >= power ? hero : make(level + 1);
}

struct Fight {
  std::string Mission;
  std::string Hero;
  // Points into kSkills and must not be null, since Play follows it.
  const Skill* By;
  uint32_t Seed;
  /// 0 for the rank that a player is likely to have at that mission.
  int Rank = 0;
};

// The hero needs every tag that the mission asks for; a mission without tags takes anyone.
bool MayGo(const Fight& fight) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const auto tags = content.GetStringArray(fight.Hero, CharactersColumnId::Tags);
  return std::ranges::all_of(
      content.GetStringArray(fight.Mission, StoryMissionsColumnId::MissionCharacterTags),
      [&](std::string_view wanted) { return std::ranges::find(tags, wanted) != tags.end(); });
}

/// Plays a fight, prints a line about it, and returns its stars; 0 also if the mission does not
/// accept the hero.
int Play(const Fight& fight) {
  const std::string name =
      Format("{0}-{1}-{2}-{3}", fight.Mission, fight.Hero, fight.By->Name, fight.Seed);
  ScriptedPlayer player({.TakesPictures = false, .Name = name});
  player.Allow("Severe aim assist angle");  // An enemy stands right before the hero.
  const TestServices& services = player.GetServices();
  services.Grow({.HasAllCharacters = true, .HasAllMissions = true});
  player.WaitForStart();
  // Such a fight prints no line.
  if (!MayGo(fight)) return 0;
  const int power =
      Service::GetContentDatabase().GetInt(fight.Mission, StoryMissionsColumnId::SuggestedPower);
  // Without a requested rank, a suggested power of 149 gives rank 1, and 150 gives rank 2.
  const CharacterData wanted =
      GetHeroOfPower(power, fight.Rank > 0 ? fight.Rank : (power < 150 ? 1 : 2));
  // Fills in the player and the hero, so that the commands below set only what differs.
  const auto send = [&](const char* command, auto args) {
    args.PlayerId = GameService::Get().TarvoContext->PlayerId;
    args.CharacterUid = fight.Hero;
    services.Send(command, std::move(args));
  };
  TarvoShared::CharacterRankSetArgs rank;
  rank.Rank = wanted.Rank;
  send("local.setCharacterRank", rank);
  TarvoShared::CharacterLevelSetArgs level;
  level.Level = wanted.Level;
  send("local.setCharacterLevel", level);
  const auto slots =
      Service::GetContentDatabase().GetStringArray(fight.Hero, CharactersColumnId::UpgradeSlots);
  // The index is the same for the hero's list of slots and for the tiers. Locked slots are sent
  // too, with tier 0.
  for (int i = 0; i < CharacterData::SLOT_COUNT; i++) {
    TarvoShared::CharacterSlotSetArgs slot;
    slot.Slot = slots[i];
    slot.Tier = wanted.GetSlotTier(i);
    send("local.setCharacterSlot", slot);
  }
  player.Restart();

  // Read after the restart, from the game itself, so the printed line shows the power that the
  // hero really has there.
  const int strength = PlayerMetaUtils::GetTotalMissionCharacterPower(fight.Hero);
  // The simulation and the person have separate random numbers, and both follow from the fight's
  // seed. This one is set before the mission starts.
  Service::GetSim().GetSimRand().SetSeed({fight.Seed, 11});
  MissionPilot::Start(fight.Mission, {fight.Hero});
  Person person(player, *fight.By, fight.Mission, fight.Seed);
  const int seconds = person.PlayToTheEnd();
  const TarvoShared::BattleResult& result = *MissionPilot::GetBattle().GetBattleResult();
  // Only one hero was sent, so the first entry is his.
  const TarvoShared::BattleCharacterStats& stats = *result.Stats->front();
  std::cout << Format(
                   "{0} {1} {2} {3}: {4} stars, {5} s, power {6}, health {7:F2}, {8} defeated, "
                   "{9} of {10} hits, last blow by {11}\n",
                   fight.Mission, fight.Hero, fight.By->Name, fight.Seed, result.Stars, seconds,
                   strength, person.GetHealth(), result.UnitsDefeated, stats.ShotsHit,
                   stats.ShotsFired, person.GetLastBlow())
            << std::flush;
  return result.Stars;
}

// Returns null for an unknown name, by which the test below also tells skills from seeds.
const Skill* FindSkill(std::string_view name) {
  const auto found = std::ranges::find(kSkills, name, &Skill::Name);
  return found == std::end(kSkills) ? nullptr : found;
}

TEST(Odds, HeroesWhoAreJustStrongEnoughWinMoreOftenThanNot) {
  if (std::getenv("VANTOR_ODDS")) GTEST_SKIP() << "other fights were requested";
  // The first entry spells out the tuple, from which the type of the whole list is deduced.
  for (const auto& [mission, hero, skill] : {std::tuple{"mission_bell_2", "charOsric", "good"},
                                             {"mission_demand_1", "charOsric", "good"},
                                             {"mission_demand_2", "charTansy", "middling"}}) {
    int won = 0;
    // One star is enough for a win. A hero whom the mission does not accept counts as a defeat.
    for (const uint32_t seed : {1, 2, 3}) won += Play({mission, hero, FindSkill(skill), seed}) > 0;
    EXPECT_GE(won, 2) << mission << " with " << hero;
  }
}

TEST(Odds, PrintsTheFightsNamedInTheEnvironment) {
  const char* wishes = std::getenv("VANTOR_ODDS");
  if (!wishes) GTEST_SKIP() << "only for balancing";
  // All combinations of the words in VANTOR_ODDS are played.
  std::map<std::string, std::vector<std::string>> words;
  for (const std::string& word : StringUtils::StringToList(wishes, " ")) {
    if (word.empty()) continue;
    // Whatever matches nothing else is taken for a seed and must be a number, as std::stoi reads
    // it below.
    const auto kind = word.starts_with("mission_") ? "mission"
                      : word.starts_with("char")   ? "hero"
                      : word.starts_with("rank")   ? "rank"
                      : FindSkill(word)            ? "skill"
                                                   : "seed";
    words[kind].push_back(word);
  }
  // Checked before the first fight, since each one takes a while. Only the rank may be left out.
  for (const char* kind : {"mission", "hero", "skill", "seed"}) {
    ASSERT_FALSE(words[kind].empty()) << "no " << kind << " is named";
  }
  // Becomes rank 0, with which Play chooses by the mission's power.
  if (words["rank"].empty()) words["rank"] = {"rank0"};
  for (const std::string& mission : words["mission"]) {
    for (const std::string& hero : words["hero"]) {
      for (const std::string& skill : words["skill"]) {
        for (const std::string& seed : words["seed"]) {
          for (const std::string& rank : words["rank"]) {
            // Only the last character of the rank counts, so it must be a single digit. The
            // example at the top gives 1 mission * 2 heroes * 1 skill * 3 seeds * 1 rank = 6
            // fights.
            Play({mission, hero, FindSkill(skill), static_cast<uint32_t>(std::stoi(seed)),
                  rank.back() - '0'});
          }
        }
      }
    }
  }
}

}  // namespace
}  // namespace Vantor
