#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "combat/buffs/buff.h"
#include "core/collections/passes.h"
#include "entities/system.h"

namespace Vantor {

/// An entity's buffs. Buffs with the same uid from different sources are separate `Buff` objects.
/// Change buffs through the `BuffController`; only the network code changes them directly.
///
/// Changes may send events and run scripts. Observers and scripts may change the buffs again or
/// destroy the entity.
class BuffSimComponent final : public CustomComponent<BuffSimComponent> {
 public:
  /// Does nothing if the restrictions in the buff's row aren't met, or if another buff prevents
  /// this one. Clients don't check this.
  void AddBuffStack(InstanceId source, const std::shared_ptr<const BuffInfo>& info);
  /// Removes one stack. Logs an error if the entity doesn't have the buff. A buff without stacks is
  /// removed in the next step of the authoritative simulation.
  void RemoveBuffStack(InstanceId source, std::string_view buff_uid);
  /// Removes the buff with all its stacks. Logs an error if the entity doesn't have the buff.
  void RemoveBuff(InstanceId source, std::string_view buff_uid);

  /// Runs one simulation step. `dt` is in milliseconds.
  void Update(uint32_t dt);
  /// Sends an event to the script of each buff that has changed the damage of a hit.
  void SendProcEvents();

  // In the following functions, an empty `source` stands for any source.

  /// Returns null if the entity doesn't have the buff.
  const Buff* GetBuff(InstanceId source, std::string_view buff_uid) const;
  bool HasBuff(InstanceId source, std::string_view buff_uid) const {
    return GetBuff(source, buff_uid) != nullptr;
  }
  uint32_t GetTotalStacks(InstanceId source, std::string_view buff_uid) const;

  /// The buffs in the order in which they are applied: sorted by `BuffApplyAs`, then the newest
  /// first.
  const std::vector<std::shared_ptr<Buff>>& GetBuffs() const { return buffs_; }
  /// The highest `BuffInfo::StatusEffect` of all buffs at the last `Update`; 0 for none.
  int GetTopStatusEffect() const { return top_status_effect_; }

  /// How many times the entity's buffs have changed so far.
  int GetVersion() const { return version_; }
  /// Starts recording changes in the list that `GetChangelist` returns. The caller must clear this
  /// list after sending the changes. The simulation must have a `BattleNetworkContext`.
  void StartChangelist() { keeps_changelist_ = true; }
  std::vector<BuffNetworkInfo>& GetChangelist() { return changelist_; }

 private:
  friend class Buff;

  struct GrantedTag {
    std::string_view Tag;
    int Count = 0;
  };

  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  bool IsBuffRestricted(const BuffInfo& info) const;
  bool IsBuffPrevented(const BuffInfo& info) const;
  /// Null if there is no buff from exactly this source.
  std::shared_ptr<Buff> FindBuff(InstanceId source, std::string_view buff_uid) const;
  /// Like `FindBuff`, but logs an error if there is no such buff. `what`: what the caller wants to
  /// remove, for the error's text.
  std::shared_ptr<Buff> FindToRemove(std::string_view what, InstanceId source,
                                     std::string_view buff_uid) const;
  bool Contains(const std::shared_ptr<Buff>& buff) const;
  std::shared_ptr<Buff> CreateBuff(InstanceId source, const std::shared_ptr<const BuffInfo>& info);
  /// Calls `visit` for each buff. `visit` may remove buffs.
  void VisitBuffs(auto&& visit);

  void RemoveBuffsCanceledBy(const BuffInfo& info);
  /// Does nothing if the buff was already removed.
  void Remove(const std::shared_ptr<Buff>& buff);
  /// Called when a buff begins or stops granting a tag. The entity has the tag as long as at least
  /// one buff grants it.
  void SetTagGranted(std::string_view tag, bool is_granted);

  void NotifyScript(const Buff& buff, bool is_new) const;
  void AddToChangelist(BuffNetworkType type, const Buff& buff);

  std::vector<std::shared_ptr<Buff>> buffs_;
  Passes passes_;
  std::vector<GrantedTag> granted_tags_;
  int top_status_effect_ = 0;
  int version_ = 0;
  bool keeps_changelist_ = false;
  std::vector<BuffNetworkInfo> changelist_;
  bool is_cleaning_up_ = false;
};

class BuffSimSystem final : public SimSystem {
 public:
  BuffSimSystem() : SimSystem(SystemId::BuffSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override {
    if (auto* buffs = entity.Get<BuffSimComponent>()) buffs->Update(dt);
  }
};

}  // namespace Vantor
