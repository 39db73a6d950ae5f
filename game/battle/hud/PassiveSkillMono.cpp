#include "game/battle/hud/PassiveSkillMono.h"

#include "engine/tween/Tween.h"
#include "game/battle/effects/BaseSkillEff.h"
#include "game/battle/units/RoleNews.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/SkillRows.h"
#include "game/ui/kit/BaseNode.h"

using engine::Tween;

WIDGET_MAP(PassivenameNode, "PassiveName", left, spr_head, lbl_skillName, lbl_skillType, right, spr_head1,
           lbl_skillName1, lbl_skillType1);

CLASS(PassiveSkillMono, Base<BaseMono>,
      KEEPS(PassiveSkillMono, p_node, m_uix, m_playDic, m_play1Dic, m_playingDic, m_play1ingDic),
      Call<&PassiveSkillMono::SortPlay>, Call<&PassiveSkillMono::SortPlay1>);

static constexpr int FirstKindWord = 80006001; // of the effects whose source is 1; the other sources follow
static constexpr float SlideWay = 340, SlideTime = 0.3f, StandTime = 1;

void PassiveSkillMono::PlaySkillUI(BaseSkillEff* seInfo) {
    HOOK(this, seInfo);
    const RoleNews* caster = seInfo ? seInfo->m_raiderRole : nullptr;
    if (!caster) return;
    if (!p_node) p_node = &BaseNode::Of<PassivenameNode>(Owner());
    const bool left = caster->group() == RoleNews::PlayerSide;
    const Ref<SceneObject> model = (left ? p_node->left : p_node->right).SceneObject();
    if (!model) return;

    SceneObject& banner = model->Copy(&Owner());
    const auto part = [&](const std::string& name) {
        return UINode(*GetChildByName(banner, left ? name : name + "1"));
    };
    part("lbl_skillName").text(seInfo->m_skillEff()->NameByWord());
    part("lbl_skillType").text(FirstKindWord + seInfo->skillSource - 1);
    part("spr_head").freshSprite(caster->actorShow->icon);

    const int row = int(caster->m_place.y);
    const size_t lane = row > 0 && row < Lanes ? size_t(row) : 0;
    (left ? m_playDic : m_play1Dic)[lane].push_back(&banner);
    const Vector3 place = model->GetTransform().LocalPosition();
    banner.GetTransform().SetLocalPosition({place.x, m_uix[lane], place.z});
    SortPlay();
    SortPlay1();
}

void PassiveSkillMono::SortPlay() {
    HOOK(this);
    PlayLanes(true);
}

void PassiveSkillMono::SortPlay1() {
    HOOK(this);
    PlayLanes(false);
}

void PassiveSkillMono::PlayLanes(bool left) {
    for (size_t lane = 0; lane < Lanes; ++lane) {
        auto& queue = (left ? m_playDic : m_play1Dic)[lane];
        bool& playing = (left ? m_playingDic : m_play1ingDic)[lane];
        if (playing || queue.empty()) continue;
        playing = true;
        const Ref<SceneObject> banner = queue.front();
        banner->SetActive(true);

        const float outside = banner->GetTransform().LocalPosition().x + (left ? -SlideWay : SlideWay);
        const Action<> next{this, [=, this, &queue, &playing] {
                                std::erase(queue, banner);
                                DestroyEnhance(banner.get());
                                playing = false;
                                if (left)
                                    SortPlay();
                                else
                                    SortPlay1();
                            }};
        Tween::LocalX(*banner, outside, SlideTime)
            .From()
            .OnComplete({this, [=] { Tween::LocalX(*banner, outside, SlideTime).Delay(StandTime).OnComplete(next); }});
    }
}
