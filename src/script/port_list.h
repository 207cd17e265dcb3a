#pragma once

#include <deque>
#include <string_view>

#include "script/script_node.h"

namespace Pellix {

class PortListBase {
 public:
  PortListBase(const PortListBase&) = delete;
  PortListBase& operator=(const PortListBase&) = delete;

  /// More ports are a mistake in the content.
  static constexpr int MAX_COUNT = 1000;

  /// Recreates the ports: only possible before anything is connected.
  virtual void SetCount(int count) = 0;

 protected:
  PortListBase(ScriptNode* node, std::string_view prefix, PortFamily family);
  ~PortListBase() = default;

  std::string_view GetPortId(int index) const;
  void Forget(const Port& port);
  [[noreturn]] static void ThrowMissing(int index);

  ScriptNode* node_;

 private:
  friend class ScriptNode;

  std::string_view prefix_;
  PortFamily family_;
  PortListBase* next_;
};

/// A list of ports of one kind. They are called "0", "1" and so on. With a prefix, the numbers
/// begin at 1: "Value 1", "Value 2".
template <class P>
class PortList final : public PortListBase {
 public:
  PortList(ScriptNode* node, std::string_view prefix, int count,
           PortFamily family = PortFamily::Primary)
      : PortListBase(node, prefix, family) {
    PortList::SetCount(count);
  }

  void SetCount(int count) override {
    for (const P& port : ports_) Forget(port);
    ports_.clear();
    for (int i = 0; i < count; i++) ports_.emplace_back(node_, GetPortId(i));
  }

  int GetCount() const { return static_cast<int>(ports_.size()); }
  /// Throws if there is no such port.
  P& At(int index) {
    if (index < 0 || index >= GetCount()) ThrowMissing(index);
    return ports_[static_cast<size_t>(index)];
  }
  /// The port must belong to this list.
  int IndexOf(const Port& port) const {
    int index = 0;
    while (&ports_[static_cast<size_t>(index)] != &port) index++;
    return index;
  }
  auto begin() { return ports_.begin(); }
  auto end() { return ports_.end(); }

 private:
  std::deque<P> ports_;
};

}  // namespace Pellix
