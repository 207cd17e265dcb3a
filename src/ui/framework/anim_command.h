/*
 * Keeps an animator call as a value, so it can be stored and carried out later. The static setup
 * functions fill in the kind, the name and at most one value, and GiveTo turns that back into the
 * matching IAnimator call. GeometryAnimationControl reads the fields itself when it queues and
 * replays commands.
 */
#pragma once

#include <string>
#include <string_view>

#include "ui/framework/element.h"

namespace Pellix::inline UI {

// GeometryAnimationControl::Give indexes a table of words with these values, so a new or moved
// kind needs the same change there.
enum class AnimCommandKind { Trigger, ResetTrigger, Integer, Float, Bool };

/// A stored command for an animator.
struct AnimCommand {
  static AnimCommand SetupTrigger(std::string_view name) {
    return {AnimCommandKind::Trigger, std::string(name)};
  }
  static AnimCommand SetupResetTrigger(std::string_view name) {
    return {AnimCommandKind::ResetTrigger, std::string(name)};
  }
  static AnimCommand SetupInt(std::string_view name, int value) {
    // The value fields not named here keep their defaults: a value of 3 gives IntegerValue 3,
    // FloatValue 0 and BoolValue false.
    return {.Kind = AnimCommandKind::Integer, .Name = std::string(name), .IntegerValue = value};
  }
  static AnimCommand SetupFloat(std::string_view name, float value) {
    return {.Kind = AnimCommandKind::Float, .Name = std::string(name), .FloatValue = value};
  }
  static AnimCommand SetupBool(std::string_view name, bool value) {
    return {.Kind = AnimCommandKind::Bool, .Name = std::string(name), .BoolValue = value};
  }

  void GiveTo(IAnimator& animator) const {
    switch (Kind) {
      case AnimCommandKind::Trigger:
        return animator.SetAnimatorTrigger(Name);
      case AnimCommandKind::ResetTrigger:
        return animator.ResetAnimatorTrigger(Name);
      case AnimCommandKind::Integer:
        return animator.SetAnimatorInteger(Name, IntegerValue);
      case AnimCommandKind::Float:
        return animator.SetAnimatorFloat(Name, FloatValue);
      case AnimCommandKind::Bool:
        return animator.SetAnimatorBool(Name, BoolValue);
    }
  }

  // Decides which value field counts; the two trigger kinds use none. Kind and Name must stay
  // first and in this order, since the trigger setups fill them by position.
  AnimCommandKind Kind;
  // An owned copy, so the command can outlive the text behind the string_view it was made from.
  std::string Name;
  int IntegerValue = 0;
  float FloatValue = 0;
  bool BoolValue = false;
};

}  // namespace Pellix::inline UI
