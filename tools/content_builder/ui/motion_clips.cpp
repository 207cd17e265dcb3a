/*
 * Turns the "Plays" cell of a motion into animation clips, one for each step. MakeClips splits the
 * cell at " then ", lets a fresh StepBuilder merge the terms of each step, and uses HoldEnd to
 * carry the state reached so far into the next clip. Within a step, all keys pass through
 * AddTrack, which shifts them by the delay of their term and refuses overlaps. Problems are
 * reported on the row of the motion and the part concerned is left out, so building goes on. The
 * layout is changed too: a fade may add a canvas group to a node.
 */
#include "ui/motion_clips.h"

#include <algorithm>

#include "ui/placement.h"
#include "ui/term.h"

namespace Vantor {

using Pellix::AnimationClip;

namespace {

/// For each kind of key, calls `visit` with the keys of both tracks.
void VisitKeys(const AnimationClip::Track& from, AnimationClip::Track& to, const auto& visit) {
  using Track = AnimationClip::Track;
  // A kind of key that is missing from this list would be neither merged by AddTrack nor held by
  // HoldEnd, without any error.
  [&](auto... keys) { (visit(from.*keys, to.*keys), ...); }(
      &Track::Moves, &Track::Turns, &Track::Stretches, &Track::Growths, &Track::Opacities,
      &Track::Tints, &Track::Switches);
}

/// Merges everything that one step of a motion plays into one clip.
class StepBuilder {
 public:
  StepBuilder(const LayoutMotion& motion, const std::set<int>& rivals, const Theme& theme,
              Layout& layout)
      : motion_(motion), rivals_(rivals), theme_(theme), layout_(layout) {}

  AnimationClip Build(std::string_view text) {
    for (const Term& term : Term::ReadAll(text)) Add(term);
    return clip_;
  }

 private:
  void Add(const Term& term) {
    float delay = 0;
    const Pellix::AssetFinder no_assets;
    // The only rest allowed is a delay: for "after 0.5", the number is read from what follows the
    // six characters of "after ". Any other rest drops the whole term.
    if (!term.Rest.empty() && !(term.Rest.starts_with("after ") &&
                                Pellix::SettingValue{term.Rest.substr(6), no_assets}.Read(delay))) {
      return Report("\"" + term.Rest + "\" is no delay, such as \"after 0.5\"");
    }
    // "tint" and "size" must come before FindAll, because their second argument is a colour or a
    // size and would be reported as an unknown object.
    if (term.Name == "tint") return AddTint(term, delay);
    if (term.Name == "size") return AddSize(term, delay);
    const std::vector<int> objects = FindAll(term.Arguments);
    if (term.Name == "only") {
      // Every rival gets a switch, not just the named objects: with the rivals 3, 5 and 8, "only"
      // for object 5 turns 5 on, and 3 and 8 off.
      for (const int rival : rivals_) {
        AddSwitch(rival, std::ranges::count(objects, rival) > 0, delay);
      }
    } else if (term.Name == "show" || term.Name == "hide") {
      for (const int object : objects) AddSwitch(object, term.Name == "show", delay);
    } else if (const auto played = theme_.Clips.find(term.Name); played != theme_.Clips.end()) {
      for (const int object : objects) AddClip(played->second, object, delay);
    } else {
      Report("there is no clip " + term.Name);
    }
  }

  /// Finds the named objects. Returns the animator's own object if `names` is empty.
  std::vector<int> FindAll(const std::vector<std::string>& names) const {
    if (names.empty()) return {motion_.Animator};
    std::vector<int> objects;
    for (const std::string& name : names) {
      const auto found = motion_.Names.find(name);
      // Climbing by index relies on parents having lower indices than their children, which holds
      // because LayoutBook appends a node after its parent. With animator 2, the path 7, 4, 2 is
      // accepted, while 7, 4, 1 stops below 2 and is reported. An unknown name starts at -1 and
      // fails the same test.
      int above = found == motion_.Names.end() ? -1 : found->second;
      while (above > motion_.Animator) above = layout_.Nodes[above].Object.Parent;
      if (above == motion_.Animator) {
        objects.push_back(found->second);
      } else {
        Report("there is no object " + name + " below the animator");
      }
    }
    return objects;
  }

  void AddSwitch(int object, bool is_on, float delay) {
    if (object == motion_.Animator) return Report("an animator cannot switch its own object");
    AnimationClip::Track track = {.Switches = {{0, is_on ? 1.0F : -1.0F}}};
    // Until the delay is over, the object has the opposite state.
    if (delay > 0 && GetTrack(object).Switches.empty()) {
      // "show" after 0.5 thus gives an off key at 0 and an on key at 0.5. If the object has switch
      // keys already, they decide its state until then.
      AddTrack({.Switches = {{0, is_on ? -1.0F : 1.0F}}}, object, 0);
    }
    AddTrack(track, object, delay);
  }

  void AddTint(const Term& term, float delay) {
    const std::optional<Pellix::Color> color = theme_.Colors.Find(term.GetArgument(1));
    if (!color) return Report("there is no colour " + term.GetArgument(1));
    for (const int object : FindAll({term.GetArgument(0)})) {
      AddTrack({.Tints = {{0, {color->R, color->G, color->B}}}}, object, delay);
    }
  }

  void AddSize(const Term& term, float delay) {
    const auto wanted = GetFixedSize({.Object = {}, .Size = term.GetArgument(1)});
    for (const int object : FindAll({term.GetArgument(0)})) {
      const auto own = GetFixedSize(layout_.Nodes[object]);
      if (!wanted || !own) return Report("\"size\" needs plain units, as does its object");
      // Growth is the difference from the object's own size: a width of 100 that shall become 120
      // gives 20.
      AddTrack({.Growths = {{0, *wanted - *own}}}, object, delay);
    }
  }

  void AddClip(const AnimationClip& played, int object, float delay) {
    // The merged clip has one loop flag and one length, so loops cannot mix with other clips, and
    // a loop of length 2 cannot join one of length 3.
    const bool is_alike =
        played.Loops == clip_.Loops && (!played.Loops || played.Length == clip_.Length);
    // The exchange returns the old mark, so the first clip of the theme is accepted without a
    // comparison.
    if (std::exchange(has_clip_, true) && !is_alike) {
      return Report("a loop needs a line of its own, or a \"then\" before it");
    }
    clip_.Loops = played.Loops;
    clip_.IsSmooth = clip_.IsSmooth && played.IsSmooth;
    clip_.Length = std::max(clip_.Length, delay + played.Length);
    for (const AnimationClip::Track& track : played.Tracks) AddTrack(track, object, delay);
  }

  void AddTrack(const AnimationClip::Track& track, int object, float delay) {
    // Switches, tints and sizes have a key at 0 and no length of their own. With a delay of 0.5,
    // the clip must last at least 0.5 to contain that key.
    clip_.Length = std::max(clip_.Length, delay);
    VisitKeys(track, GetTrack(object), [&](const auto& added, auto& keys) {
      // Keys are only appended, so terms that move the same thing must stand in order of time.
      // After a last key at 0.3, a clip that starts at 0 is refused with a delay of 0.2 but fits
      // with 0.3. The return skips this kind of key alone; the others are still added.
      if (!added.empty() && !keys.empty() && keys.back().Time > added.front().Time + delay) {
        return Report("two clips move " + layout_.Nodes[object].Object.Name + " at once");
      }
      for (const auto& key : added) keys.push_back({key.Time + delay, key.Value});
    });
    if (!track.Opacities.empty()) LetFade(object);
  }

  void LetFade(int object) {
    LayoutNode& node = layout_.Nodes[object];
    if (object == 0 && node.Find("Canvas")) return Report("the root of a screen must not fade");
    const auto is_child = [&](const LayoutNode& other) { return other.Object.Parent == object; };
    // Objects without a graphic, such as slots and lists, may get children later.
    if (!node.Find("Graphic") || std::ranges::any_of(layout_.Nodes, is_child)) {
      node.Get("CanvasGroup");
    }
  }

  // Finds or creates the track of the object. The reference is valid only until another track is
  // created, which may move the elements of the vector.
  AnimationClip::Track& GetTrack(int object) {
    const std::string name = object == motion_.Animator ? "." : layout_.Nodes[object].Object.Name;
    const auto found = std::ranges::find(clip_.Tracks, name, &AnimationClip::Track::Object);
    return found != clip_.Tracks.end() ? *found
                                       : clip_.Tracks.emplace_back(AnimationClip::Track{name});
  }

  void Report(const std::string& problem) const { motion_.Source->Report(problem); }

  const LayoutMotion& motion_;
  const std::set<int>& rivals_;
  const Theme& theme_;
  Layout& layout_;
  AnimationClip clip_{""};
  bool has_clip_ = false;
};

}  // namespace

std::set<int> GetOnlyShown(const LayoutMotion& motion) {
  std::set<int> objects;
  for (const std::string& step : SplitOutside(motion.Plays, " then ")) {
    for (const Term& term : Term::ReadAll(step)) {
      for (const std::string& name : term.Arguments) {
        // Unknown names are skipped silently here, since FindAll reports them when the clips are
        // built.
        const auto found = motion.Names.find(name);
        if (term.Name == "only" && found != motion.Names.end()) objects.insert(found->second);
      }
    }
  }
  return objects;
}

std::vector<AnimationClip> MakeClips(const LayoutMotion& motion, const std::set<int>& rivals,
                                     const Theme& theme, Layout& layout) {
  std::vector<AnimationClip> clips;
  for (const std::string& step : SplitOutside(motion.Plays, " then ")) {
    AnimationClip clip = StepBuilder(motion, rivals, theme, layout).Build(step);
    // The earlier clip already holds the ends of the steps before it, so a state from the first
    // step lasts through the third. This must run before push_back, while back() is still the
    // earlier step.
    if (!clips.empty()) HoldEnd(clips.back(), clip);
    clips.push_back(clip);
  }
  // ControllerBuilder::AddStates reads clips.back(), so the result must not be empty.
  if (clips.empty()) clips.emplace_back("");
  return clips;
}

void HoldEnd(const AnimationClip& earlier, AnimationClip& clip) {
  for (const AnimationClip::Track& track : earlier.Tracks) {
    auto own = std::ranges::find(clip.Tracks, track.Object, &AnimationClip::Track::Object);
    if (own == clip.Tracks.end()) own = clip.Tracks.insert(own, {track.Object});
    VisitKeys(track, *own, [](const auto& held, auto& keys) {
      // This is decided for each kind of key: if `earlier` fades an object to 0 and `clip` only
      // moves it, `clip` gets an opacity key of 0 at its start and keeps its own moves.
      if (keys.empty() && !held.empty()) keys.push_back({0, held.back().Value});
    });
  }
}

}  // namespace Vantor
