// Nodes that set the parameters of animators: an entity's, an element's or a cinematic's.

#include "battle/cinematics/cinematic.h"
#include "content/schema/sheet_id.h"
#include "platform/animation/animator.h"
#include "presentation/animation/animation_component_base.h"
#include "presentation/timelines/view_actions.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/staging/staging_nodes.h"
#include "ui/framework/element.h"

namespace Vantor {
namespace {

/// A type of animator parameter, and its setters in `Animator` and `IAnimator`.
template <class T, auto on_animator, auto on_element>
struct ValueParameter {
  using Value = T;
  static void Set(Animator& animator, std::string_view name, T value) {
    (animator.*on_animator)(name, value);
  }
  static void Set(IElement& element, std::string_view name, T value) {
    (element.*on_element)(name, value);
  }
};
using BoolParameter = ValueParameter<bool, &Animator::SetBool, &IAnimator::SetAnimatorBool>;
using FloatParameter = ValueParameter<float, &Animator::SetFloat, &IAnimator::SetAnimatorFloat>;
using IntParameter = ValueParameter<int32_t, &Animator::SetInteger, &IAnimator::SetAnimatorInteger>;

struct TriggerParameter {
  using Value = bool;
  static void Set(Animator& animator, std::string_view name, bool is_set) {
    is_set ? animator.SetTrigger(name) : animator.ResetTrigger(name);
  }
  static void Set(IElement& element, std::string_view name, bool is_set) {
    is_set ? element.SetAnimatorTrigger(name) : element.ResetAnimatorTrigger(name);
  }
};

template <class Parameter>
NodeFunction AnimationParameterNode(std::string_view node, std::string_view value_port) {
  return {
      node,
      {"Entity", "UI Element (Optional)", "Parameter Name", value_port},
      [](Self self, Ref<IElement> element, const TextValue& name, typename Parameter::Value value) {
        const auto* animation = ComponentOf<AnimationComponentBase>(self.Entity);
        if (animation && animation->GetAnimator()) {
          Parameter::Set(*animation->GetAnimator(), name.Get(), value);
        } else if (element && element->HasAnimator()) {
          Parameter::Set(*element, name.Get(), value);
        }
      }};
}

template <class Parameter>
NodeFunction CinematicAnimationNode(std::string_view node, std::string_view value_port) {
  return {node,
          {"Cinematic", "Parameter Name", value_port},
          [](const std::shared_ptr<Cinematic>& cinematic, const TextValue& name,
             typename Parameter::Value value) {
            if (const Ref<Animator> animator = cinematic ? cinematic->GetAnimator() : nullptr) {
              Parameter::Set(*animator, name.Get(), value);
            }
          }};
}

void PlayAnimation(Self self, const NameOf<SheetId::ActionAnimation>& uid) {
  if (self.Entity) ActionAnimation::Trigger(*self.Entity, uid.Get());
}

const NodeFunction kAnimationActions[] = {
    AnimationParameterNode<BoolParameter>("AnimationParameterBoolNode", "Value"),
    AnimationParameterNode<FloatParameter>("AnimationParameterFloatNode", "Value"),
    AnimationParameterNode<IntParameter>("AnimationParameterIntNode", "Value"),
    AnimationParameterNode<TriggerParameter>("AnimationParameterTriggerNode", "Trigger Or Reset"),
    CinematicAnimationNode<BoolParameter>("CinematicAnimationBoolNode", "Value"),
    CinematicAnimationNode<FloatParameter>("CinematicAnimationFloatNode", "Value"),
    CinematicAnimationNode<IntParameter>("CinematicAnimationIntNode", "Value"),
    CinematicAnimationNode<TriggerParameter>("CinematicAnimationTriggerNode", "Trigger Or Reset"),
    {"PlayAnimationNode", {"Entity", "Animation UID"}, PlayAnimation},
};

}  // namespace

void AddAnimationNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.Animation.{0}", kAnimationActions);
}

}  // namespace Vantor
