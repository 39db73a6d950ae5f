// The hero who stands in the lobby, as a still picture or as a figure that moves.
#include "game/screens/home/HomePanelMono.h"

#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "engine/io/Preferences.h"
#include "engine/object/Time.h"
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/data/DataCenter.h"
#include "game/framework/base/Constants.h"
#include "game/framework/base/TolvanExtensions.h"
#include "game/framework/extensions/ImageExtensions.h"
#include "game/ui/kit/UIEventListener.h"

using engine::Preferences;
using engine::Tween;

namespace {
constexpr int FirstHero = 10000001;
constexpr float ShortestSwipe = 100, SlideSeconds = 0.3f, ArrowSeconds = 5;
} // namespace

void HomePanelMono::StartHero() {
    auto step = [this](int by) {
        lastShowBtnTime = engine::Time::Now();
        ChangePicture(actorIndex + by);
    };
    n.btn_left.click([step] { step(1); });
    n.btn_right.click([step] { step(-1); });
    n.btn_moveTouch.click([this] {
        lastShowBtnTime = engine::Time::Now();
        n.btn_spineChange.show();
    });
    if (n.btn_moveTouch)
        UIEventListener::Get(*n.btn_moveTouch.SceneObject()).onDragEnd = [this](Vector2 way) {
            if (std::abs(way.x) > ShortestSwipe) ChangePicture(actorIndex + (way.x < 0 ? 1 : -1));
        };

    for (auto& [id, hero] : DataCenter::Instance()->Heros)
        if (hero->State == HeroInfo::HeroState::Opened) actorIdList.push_back(id);
    engine::SortBy(actorIdList, [](int id) { return std::pair(-GetHeroInfo(id)->Level, id); });
    const auto saved = std::ranges::find(actorIdList, Preferences::GetInt(Tol::homeActorId, FirstHero));
    if (saved != actorIdList.end()) actorIndex = int(saved - actorIdList.begin());
    ChangePicture(actorIndex);
}

void HomePanelMono::Update() {
    HOOK(this);
    Screen::Update();
    MakeWayForPages();
    if (n.btn_spineChange && engine::Time::Now() - lastShowBtnTime >= ArrowSeconds) n.btn_spineChange.hide();
}

void HomePanelMono::onGUILayerTypeChanged(GUILayerType newLayer) {
    HOOK(this, newLayer);
    Screen::onGUILayerTypeChanged(newLayer);
    if (n.spr_girl_show) TolvanExtensions::CanvasSort(*n.spr_girl_show.SceneObject(), LayerSortingOrder() - 3);
}

void HomePanelMono::ChangePicture(int index) {
    HOOK(this, index);
    if (m_isLoading || !n.spr_girl_show || !n.SpineShowParent) return;
    n.spr_girl_show.hide();
    n.SpineShowParent.hide();
    const int count = int(actorIdList.size());
    if (count == 0) return;
    actorIndex = index >= count ? 0 : index < 0 ? count - 1 : index;
    const int id = actorIdList[size_t(actorIndex)];
    Preferences::SetInt(Tol::homeActorId, id);

    auto& tol = Tol::inst();
    auto& actor = tol.GetExcelData<ActorData>(id);
    l_actorShow = tol.GetExcelData<ActorshowData>(actor ? actor->actorShowId : 0);
    Ptr<FashionData> outfit;
    if (!TolvanExtensions::GetFashionData(actor.get(), outfit) || !outfit) return;
    if (outfit->spineID < 1)
        ShowStill(*outfit);
    else if (auto& model = tol.GetExcelData<EffData>(outfit->spineID); model && !model->effModel.empty())
        ShowModel(model);
}

// The picture slides in from the left.
void HomePanelMono::ShowStill(const FashionData& outfit) {
    const auto image = n.spr_girl_show.Image();
    if (!image) return;
    m_isLoading = true;
    n.spr_girl_show.show();
    Tween::Kill(image->Owner());
    pos_girl_show = StrToV3(outfit.HeroFigure).XY();
    const float width = image->sprite ? image->sprite->area.width : 0;
    image->GetTransform().SetLocalPosition({pos_girl_show.x - width, pos_girl_show.y, 0});
    image->SetEnabled(false); // the last hero is hidden until the next one is loaded
    auto loaded = [this, image, name = TolvanExtensions::ResNameByLanguage(outfit.skillShow)](auto, auto&) {
        m_isLoading = image->sprite && image->sprite->name == name;
        if (!m_isLoading) return;
        image->SetEnabled(true);
        TolvanEngine::Extensions::UIImageSetNativeAsceptRadio(*image);
        auto arrived = [this] { m_isLoading = false; };
        Tween::LocalX(image->GetTransform(), pos_girl_show.x, SlideSeconds).OnComplete({this, arrived});
        PlayActorSound();
    };
    TolvanExtensions::SetSprite(*image, outfit.skillShow, {this, loaded});
}

void HomePanelMono::ShowModel(const Ptr<EffData>& model) {
    m_isLoading = true;
    SceneObject* parent = n.SpineShowParent.show().SceneObject().get();
    DestroyAllChild(parent);
    auto loaded = [this, model](Ref<SceneObject> figure, const Value::List&) {
        m_isLoading = false;
        const float scale = model->scale > 0 ? model->scale : 1;
        figure->GetTransform().SetLocalPosition(StrToV3(model->position));
        figure->GetTransform().SetLocalScale({scale, scale, 1});
        TolvanExtensions::SetChildLayer(*figure, LayerConst::UI);
        if (auto* renderer = figure->Get<engine::Renderer>()) renderer->order = LayerSortingOrder() + model->order;
        PlaySkeletonAni(figure.get(), 0, model->effAni, model->loop == 1, model->loopAni);
        PlayActorSound();
    };
    Tol::inst().AddChild(model->effModel, parent, {this, loaded}, {}, {this, [this] { m_isLoading = false; }});
}

void HomePanelMono::PlayActorSound() {
    HOOK(this);
    if (!l_actorShow) return;
    const auto voices = BaseData::SplitToInt32ListError(l_actorShow->interfaceClickAudio, '|', 0);
    if (voices.empty()) return;
    if (const int voice = voices[size_t(engine::effectRandom.Int(0, int(voices.size())))]; voice > 0) SoundPlay(voice);
}
