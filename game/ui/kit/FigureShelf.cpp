#include "game/ui/kit/FigureShelf.h"

#include "engine/picture/Renderer.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/data/HeroInfo.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/ui/kit/UINode.h"
#include "game/ui/widgets/UIData.h"

CLASS(FigureShelf, Base<BaseMono>);

static constexpr float PixelsOfAUnit = 100;

FigureShelf& FigureShelf::Of(const UINode& place) { return place.SceneObject()->GetOrAdd<FigureShelf>(); }

FigureShelf::Look FigureShelf::LookOf(const ActorshowData* hero, Vector3 at, int order) {
    Look look{.at = at, .order = order};
    if (hero && hero->modelSize > 0) look.scale = hero->modelSize;
    if (hero && !hero->idle1Ani.empty()) look.idle = hero->idle1Ani;
    return look;
}

std::string FigureShelf::ModelOf(const HeroInfo& hero, const FashionData* outfit) {
    auto& tables = Tol::inst().dataManager;
    auto& show = tables.TryGet<ActorshowData>(hero.Prototype->actorShowId);
    auto& weapon = tables.TryGet<WeaponData>(hero.Weapon);
    if (!outfit) outfit = tables.TryGet<FashionData>(hero.FashionId).get();
    return Format("{0}_{1}_{2}", show ? show->roleBefore : "", outfit ? std::to_string(outfit->resources) : "",
                  weapon ? std::to_string(weapon->code) : "");
}

void FigureShelf::Place(SceneObject& figure, const Look& look) {
    const float scale = look.scale * PixelsOfAUnit;
    figure.GetTransform().SetLocalPosition(look.at);
    figure.GetTransform().SetLocalScale({scale, scale, 1});
    TolvanExtensions::SetChildLayer(figure, LayerConst::UI);
    if (auto* renderer = figure.Get<engine::Renderer>()) renderer->order = look.order;
}

void FigureShelf::Want(const std::string& name) { GetUIData(Owner()).m_str_1 = name; }

const std::string& FigureShelf::Wanted() const { return GetUIData(Owner()).m_str_1; }

void FigureShelf::Show(const std::string& name, const Look& look) {
    Want(name);
    if (shown_ && shown_->Name() == name) return shown_->SetActive(true);
    if (kept_.contains(name)) return Choose();
    kept_[name].look = look;
    AddChild(name, &Owner(), {this, [this, name](Ref<SceneObject> figure, auto&) { Arrived(name, figure.get()); }}, {},
             {this, [this, name] { Arrived(name, nullptr); }});
}

void FigureShelf::Arrived(const std::string& name, SceneObject* figure) {
    if (!kept_.contains(name) || Find(name)) return DestroyEnhance(figure); // pruned meanwhile, or asked for twice
    if (!figure) {
        kept_.erase(name);
        return;
    }
    kept_[name].figure = figure;
    figure->SetName(name);
    Place(*figure, kept_[name].look);
    figure->SetActive(false);
    Choose();
}

void FigureShelf::Choose() {
    SceneObject* wanted = Find(Wanted());
    if (!wanted || wanted == Shown()) return;
    if (shown_) shown_->SetActive(false);
    shown_ = wanted;
    wanted->SetActive(true);
    PlaySkeletonAni(wanted, 0, kept_[Wanted()].look.idle, true);
    if (onShown) onShown(*wanted);
}

void FigureShelf::Prune(size_t from) {
    const bool destroy = kept_.size() >= from;
    for (auto& [name, one] : OrderedMap<std::string, Kept>(kept_)) {
        if (name == Wanted()) continue;
        if (one.figure.get() == Shown()) shown_ = nullptr;
        if (one.figure) one.figure->SetActive(false);
        if (!destroy) continue;
        DestroyEnhance(one.figure.get());
        kept_.erase(name);
    }
}

void FigureShelf::Clear() {
    Want("");
    Prune();
}

SceneObject* FigureShelf::Find(const std::string& name) const {
    const auto at = kept_.find(name);
    return at == kept_.end() ? nullptr : at->second.figure.get();
}

bool FigureShelf::Loading() const {
    return std::ranges::any_of(kept_, [](auto& entry) { return !entry.second.figure; });
}
