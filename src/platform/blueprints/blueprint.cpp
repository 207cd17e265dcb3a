#include "platform/blueprints/blueprint.h"

#include "platform/blueprints/component_types.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

/// Creates the components that a blueprint describes.
class PartBuilder {
 public:
  /// `root` and `find_asset` must outlive this.
  PartBuilder(SceneObject* root, const AssetFinder* find_asset)
      : root_(root), find_asset_(find_asset) {}

  void Add(SceneObject& object, const Blueprint::Part& part) {
    const ComponentType* type = ComponentType::Find(part.Type);
    if (!type) return Report(object, "no component is called " + part.Type);
    std::unique_ptr<Component> component = type->Create();
    added_.push_back({component.get(), type, &part});
    object.Attach(std::move(component));
  }

  /// To be called once all components exist, since settings may refer to any of them.
  void ApplySettings() const {
    for (const Added& added : added_) {
      SceneObject& object = *added.Made->GetObject();
      const AssetFinder find = [&](std::string_view name) { return Find(object, name); };
      const Blueprint::Part& part = *added.Source;
      for (const Blueprint::Setting& setting : part.Settings) {
        const ComponentSetting* known = added.Type->FindSetting(setting.Name);
        if (!known) {
          Report(object, part.Type + " has no " + setting.Name);
        } else if (!known->Apply(*added.Made, {setting.Value, find})) {
          Report(object, part.Type + " cannot have \"" + setting.Value + "\" as " + setting.Name);
        }
      }
    }
  }

 private:
  struct Added {
    Component* Made;
    const ComponentType* Type;
    const Blueprint::Part* Source;
  };

  Ref<EngineObject> Find(SceneObject& object, std::string_view name) const {
    if (name == ".") return &object;
    if (name == "/") return root_;
    if (name.starts_with("./")) return object.FindBelow(name.substr(2));
    if (name.starts_with('/')) return root_->FindBelow(name.substr(1));
    return (*find_asset_)(name);
  }

  void Report(const SceneObject& object, const std::string& problem) const {
    const std::string place = root_->GetName() + (&object == root_ ? "" : "/" + object.GetName());
    Console::Write(ConsoleType::Warning, place + ": " + problem);
  }

  SceneObject* root_;
  const AssetFinder* find_asset_;
  std::vector<Added> added_;
};

}  // namespace

std::unique_ptr<SceneObject> Blueprint::Build(const AssetFinder& find_asset) const {
  if (Nodes.empty()) throw RecordError();
  // Trees are copied and destroyed by recursion; a deeper one could exhaust the stack.
  constexpr int kMaxDepth = 256;
  std::vector<int> depths;
  std::vector<SceneObject*> objects;
  std::unique_ptr<SceneObject> root = SceneObject::CreateBlueprint(Nodes[0].Name);
  PartBuilder parts(root.get(), &find_asset);
  for (const Node& node : Nodes) {
    const auto parent = static_cast<size_t>(node.Parent);
    if (!objects.empty() && parent >= objects.size()) throw RecordError();
    depths.push_back(objects.empty() ? 0 : depths[parent] + 1);
    if (depths.back() > kMaxDepth || node.Layer < 0 || node.Layer > 31) throw RecordError();
    SceneObject& object = objects.empty() ? *root : *objects[parent]->AddChild(node.Name);
    objects.push_back(&object);
    object.SetTag(node.Tag);
    object.SetLayer(node.Layer);
    object.SetStatic(node.IsStatic);
    object.SetActive(node.IsActive);
    object.SetLocalPosition(node.Position);
    object.SetLocalEulerAngles(node.Angles);
    object.SetLocalScale(node.Scale);
    for (const Part& part : node.Parts) parts.Add(object, part);
  }
  parts.ApplySettings();
  return root;
}

}  // namespace Pellix::inline Platform
