/*
 * Holds the roots of the object tree, the list of behaviours and the destroyed objects that await
 * release, and drives them through each frame. A frame begins with a scene change if one is due,
 * then starts and steps the behaviours, and FinishFrame drops dead entries and frees memory. A
 * destroyed object leaves the tree at once but stays buried for a while, so that a function of it
 * that is still running can return. Behaviours are called through Call, so an exception in one is
 * reported and the others still get their turn.
 */
#include "platform/scenes/scene.h"

#include <sanitizer/asan_interface.h>

#include <algorithm>
#include <map>
#include <optional>
#include <utility>

#include "platform/scenes/behaviour.h"
#include "platform/scenes/type.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

struct RequestedLoad {
  std::string Name;
  Operation Done;
  bool HasWaited = false;
};

std::map<std::string, Scene::Builder, std::less<>> builders;
std::vector<std::unique_ptr<SceneObject>> roots;
std::vector<std::unique_ptr<EngineObject>> buried;
std::vector<Ref<Behaviour>> behaviours;  // In order of waking.
bool has_delisted = false;
std::optional<RequestedLoad> requested_load;

// Raw memory of a SceneObject whose destructor has run, with its old name kept for the string's
// buffer.
struct Remains {
  void* Memory;
  std::string Name;
};
std::vector<Remains> remains;

}  // namespace

void Scene::Register(std::string_view name, Builder builder) {
  builders.insert_or_assign(std::string(name), std::move(builder));
}

Operation Scene::Load(std::string_view name) {
  Operation operation;
  if (!builders.contains(name)) {
    Console::Write(ConsoleType::Error, "There is no scene named " + std::string(name));
    operation.Finish(false);
    return operation;
  }
  // The replaced load fails now, so that a routine waiting for it goes on. An unknown name returns
  // earlier and leaves a pending load alone.
  if (requested_load) requested_load->Done.Finish(false);
  // Existing objects get a whole frame, in which they can ask to survive the change.
  requested_load = {std::string(name), operation, roots.empty()};
  return operation;
}

void Scene::KeepAcrossScenes(const Ref<SceneObject>& object) { object->survives_scenes_ = true; }

// Searches depth first, parents before children. For "a/b", an object named "a" without a child
// "b" doesn't end the search, which goes on below it and at the other roots.
Ref<SceneObject> Scene::Find(std::string_view path) {
  const bool from_root = path.starts_with('/');
  if (from_root) path.remove_prefix(1);
  const size_t slash = std::min(path.find('/'), path.size());
  const std::string_view first = path.substr(0, slash);
  const std::function<Ref<SceneObject>(SceneObject&)> search = [&](SceneObject& object) {
    Ref<SceneObject> found;
    if (object.name_ == first) {
      found = slash == path.size() ? Ref(&object) : object.FindChild(path.substr(slash + 1));
    }
    // With a leading "/" only the roots are compared with the first name, so "/a/b" never matches
    // an "a" deeper down.
    if (from_root) return found;
    for (size_t i = 0; !found && i < object.children_.size(); i++) {
      found = search(*object.children_[i]);
    }
    return found;
  };
  for (const auto& root : roots) {
    if (const Ref<SceneObject> found = search(*root)) return found;
  }
  return nullptr;
}

std::vector<std::unique_ptr<SceneObject>>& Scene::GetRoots() { return roots; }

Ref<SceneObject> Scene::Adopt(std::unique_ptr<SceneObject> root) {
  SceneObject& object = *root;
  // Must be set before UpdateActivity, which treats an object with neither parent nor this flag as
  // inactive.
  object.is_scene_root_ = true;
  roots.push_back(std::move(root));
  object.UpdateActivity();
  return &object;
}

std::unique_ptr<SceneObject> Scene::MakeObject(std::string_view name) {
  if (remains.empty()) return std::unique_ptr<SceneObject>(new SceneObject(name));
  Remains used = std::move(remains.back());
  remains.pop_back();
  ASAN_UNPOISON_MEMORY_REGION(used.Memory, sizeof(SceneObject));
  std::unique_ptr<SceneObject> object(new (used.Memory) SceneObject(""));
  // Moving the old string in first lets the assignment below reuse its buffer if the new name
  // fits.
  object->name_ = std::move(used.Name);
  object->name_ = name;
  return object;
}

// Keeps the memory of up to 64 scene objects for MakeObject. Anything else is deleted as usual
// when `object` goes out of scope.
void Scene::Free(std::unique_ptr<EngineObject> object) {
  constexpr size_t kMostRemains = 64;
  auto* scene_object = dynamic_cast<SceneObject*>(object.get());
  if (!scene_object || remains.size() >= kMostRemains) return;
  static_cast<void>(object.release());
  std::string name = std::move(scene_object->name_);
  scene_object->~SceneObject();
  // Lets the address sanitizer report a use of the destroyed object while its memory waits. It
  // must be unpoisoned before it is used again or deleted.
  ASAN_POISON_MEMORY_REGION(scene_object, sizeof(SceneObject));
  remains.push_back({scene_object, std::move(name)});
}

void Scene::FreeBuried() {
  // Destructors may destroy more.
  for (size_t i = 0; i < buried.size(); i++) Free(std::move(buried[i]));
  buried.clear();
}

void Scene::Bury(std::unique_ptr<EngineObject> object) { buried.push_back(std::move(object)); }

void Scene::DestroyAtEndOfFrame(const Ref<EngineObject>& object) {
  // Its destructor destroys the target when the buried objects are freed. The target is then
  // buried in the same list and freed in the same pass. If it was destroyed earlier, the `Ref` is
  // null and nothing happens.
  struct Doom final : EngineObject {
    explicit Doom(const Ref<EngineObject>& target) : Target(target) {}
    ~Doom() override { Platform::Destroy(Target); }
    Ref<EngineObject> Target;
  };
  if (object) Bury(std::make_unique<Doom>(object));
}

void Scene::Call(const Component& component, std::string_view message,
                 const std::function<void()>& deliver) {
  try {
    deliver();
  } catch (...) {
    // `component` can still be read here if it destroyed itself in the call, since burying keeps
    // its memory.
    Console::WriteException(std::current_exception(),
                            Type::Of(component).GetFullName() + "." + std::string(message));
  }
}

void Scene::Enlist(Component& component) {
  if (auto* behaviour = dynamic_cast<Behaviour*>(&component)) behaviours.push_back(behaviour);
}

void Scene::Delist(Component& component) {
  auto* behaviour = dynamic_cast<Behaviour*>(&component);
  if (!behaviour) return;
  Routines::StopAll(behaviour);
  // The entry stays until FinishFrame, because erasing it now would shift the list under a running
  // visit.
  has_delisted = true;
}

/// Behaviours that wake meanwhile are appended and reached as well.
static void VisitBehaviours(auto&& visit) {
  for (size_t i = 0; i < behaviours.size(); i++) {
    if (Behaviour* behaviour = behaviours[i].Get()) visit(*behaviour);
  }
}

void Scene::StepFrame(float dt) {
  ChangeSceneIfDue();
  VisitBehaviours([](Behaviour& behaviour) {
    if (behaviour.is_started_ || !behaviour.is_running_) return;
    // Set before the call, so that an OnStart that throws isn't repeated in the next frame.
    behaviour.is_started_ = true;
    Call(behaviour, "OnStart", [&] { behaviour.OnStart(); });
  });
  // A second pass, so that OnStart of all waiting behaviours comes before the first OnFrame. A
  // behaviour that wakes during this pass isn't started yet and waits for the next frame.
  VisitBehaviours([&](Behaviour& behaviour) {
    if (!behaviour.is_started_ || !behaviour.is_running_) return;
    Call(behaviour, "OnFrame", [&] { behaviour.OnFrame(dt); });
  });
}

void Scene::StepLateFrame() {
  VisitBehaviours([](Behaviour& behaviour) {
    if (!behaviour.is_started_ || !behaviour.is_running_) return;
    Call(behaviour, "OnLateFrame", [&] { behaviour.OnLateFrame(); });
  });
}

void Scene::SendPause(bool paused) {
  VisitBehaviours([&](Behaviour& behaviour) {
    if (behaviour.is_running_) Call(behaviour, "OnPause", [&] { behaviour.OnPause(paused); });
  });
}

void Scene::SendFocus(bool has_focus) {
  VisitBehaviours([&](Behaviour& behaviour) {
    if (behaviour.is_running_) Call(behaviour, "OnFocus", [&] { behaviour.OnFocus(has_focus); });
  });
}

void Scene::SendQuit() {
  // Also reaches behaviours that aren't running, unlike pause and focus.
  VisitBehaviours(
      [](Behaviour& behaviour) { Call(behaviour, "OnQuit", [&] { behaviour.OnQuit(); }); });
}

void Scene::SendSceneEnding() {
  VisitBehaviours([](Behaviour& behaviour) {
    Call(behaviour, "OnSceneEnding", [&] { behaviour.OnSceneEnding(); });
  });
}

void Scene::ChangeSceneIfDue() {
  // The first call only marks a waiting load and the second carries it out: if requested during
  // frame 10, it is marked in frame 11 and done in frame 12. With no roots it is marked from the
  // beginning and done in frame 11.
  if (!requested_load || !std::exchange(requested_load->HasWaited, true)) return;
  // Taken out first, so that a Load called by OnSceneEnding or by the builder becomes a new
  // request and doesn't fail this one.
  RequestedLoad load = *std::exchange(requested_load, std::nullopt);
  SendSceneEnding();
  const auto is_leaving = [](const auto& root) { return !root->survives_scenes_; };
  while (true) {
    // Searched anew each time, since destroying a root removes it from the list and may run code
    // that adds or destroys others.
    const auto last = std::find_if(roots.rbegin(), roots.rend(), is_leaving);
    if (last == roots.rend()) break;
    (*last)->Destroy();
  }
  // Done before building, so that the new scene's objects can reuse the memory.
  FreeBuried();
  try {
    // The name is found, as Load checked it and only Stop removes builders.
    builders.find(load.Name)->second();
    load.Done.Finish(true);
  } catch (...) {
    Console::WriteException(std::current_exception(), "the scene " + load.Name);
    load.Done.Finish(false);
  }
}

void Scene::FinishFrame() {
  // The flag is cleared before freeing, because destructors below may destroy and delist more,
  // which the next frame then cleans up.
  if (std::exchange(has_delisted, false)) {
    std::erase_if(behaviours, [](const Ref<Behaviour>& behaviour) { return !behaviour; });
  }
  FreeBuried();
}

void Scene::Stop() {
  // Sent while all objects still exist, so behaviours can still reach each other.
  SendSceneEnding();
  while (!roots.empty()) roots.back()->Destroy();
  FreeBuried();
  // No object lives in this memory, so it is released without a destructor call.
  for (const Remains& left : std::exchange(remains, {})) {
    ASAN_UNPOISON_MEMORY_REGION(left.Memory, sizeof(SceneObject));
    ::operator delete(left.Memory);
  }
  behaviours.clear();
  builders.clear();
  requested_load.reset();
}

}  // namespace Pellix::inline Platform
