#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "combat/buffs/buff.h"
#include "core/collections/passes.h"
#include "entities/system.h"

namespace Vantor {

/// An entity's buffs: one `Buff` for each source and row. The game changes them through the
/// `BuffController`; only the replication calls this directly.
///
/// Each change sends events and may run scripts, which may change the buffs or destroy the entity.
class BuffSimComponent final : public CustomComponent<BuffSimComponent> {
 public:
  /// Does nothing if the row's restrictions or another buff forbid it.
  void AddBuffStack(InstanceId source, const std::shared_ptr<const BuffInfo>& info);
  // A missing buff is an error in the log.
  /// A buff without stacks is removed in the authoritative simulation's next step.
  void RemoveBuffStack(InstanceId source, std::string_view buff_uid);
  void RemoveBuff(InstanceId source, std::string_view buff_uid);

  /// One step, in milliseconds.
  void Update(uint32_t dt);
  /// Tells the scripts of those that have worked on a blow.
  void SendProcEvents();

  // Here an empty source stands for any.

  /// Null if there is none.
  const Buff* GetBuff(InstanceId source, std::string_view buff_uid) const;
  bool HasBuff(InstanceId source, std::string_view buff_uid) const {
    return GetBuff(source, buff_uid) != nullptr;
  }
  uint32_t GetTotalStacks(InstanceId source, std::string_view buff_uid) const;

  /// In the order in which they are applied: by `BuffApplyAs`, then the newest first.
  const std::vector<std::shared_ptr<Buff>>& GetBuffs() const { return buffs_; }
  /// The highest of them at the last step; 0 for none.
  int GetTopStatusEffect() const { return top_status_effect_; }

  /// Counts the changes.
  int GetVersion() const { return version_; }
  /// From now on each change is recorded, for one reader, which clears the list after sending it.
  /// The simulation needs a `BattleNetworkContext`.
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
  /// Of exactly this source; null if there is none.
  std::shared_ptr<Buff> FindBuff(InstanceId source, std::string_view buff_uid) const;
  /// The same, with an error in the log if there is none.
  std::shared_ptr<Buff> FindToRemove(std::string_view what, InstanceId source,
                                     std::string_view buff_uid) const;
  bool Contains(const std::shared_ptr<Buff>& buff) const;
  std::shared_ptr<Buff> CreateBuff(InstanceId source, const std::shared_ptr<const BuffInfo>& info);
  /// Those that are there now and still are when their turn comes.
  void VisitBuffs(auto&& visit);

  void RemoveBuffsCanceledBy(const BuffInfo& info);
  /// Nothing happens if it has left already.
  void Remove(const std::shared_ptr<Buff>& buff);
  /// The entity has a tag for as long as any of its buffs grants it.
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
