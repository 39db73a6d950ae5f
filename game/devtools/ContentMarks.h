// What the columns of the tables refer to, one table per line: "column mark, column mark". The first line is for all.
//
//   @Item       the id of a row of that table; 0 and "" are none. @Thing is whatever a player can hold, @Row any row
//   @Item.type  what some row of that table has in that column
//   $Sprite     the name of such an asset; $Screen is a screen's, $Figure a skeleton's or a template's, and
//               $Panorama a sprite's that has another for its sides
//   ?           anything
//   # and %     a whole number, and any number
//   7           exactly this
//   @Item*?     a group of these
//   @Item+      a group of nothing else
//   @Item*?|    any number of such groups, joined by "|". Without a "|" at the end, each mark is for one place:
//   @Terrain|?  a terrain and something else
//   1*?/2*@Actor*?|  each group is one of these
//   jump        where a button leads
//   @Item!      with an exclamation mark at the very end, there must be one
//
// A number in brackets after a column's name limits the mark to rows of that type.
#pragma once
#include "game/config/KnownIds.h"
#include "game/config/Settings.h"
#include "game/facade/Tol.h"

constexpr const char* contentMarks = R"(
All: icon $Sprite, frame $Sprite, surface $Sprite, nameId @Word, describeId @Word, describe1Id @Word, obtainSound @Sound
Activitydetails: parentId @Activitymain, reward @Thing*?|, display @Word, turnTo jump
Activitymain: sysconfID @Sysconf, bannerJump jump, activityJump jump, activityicon $Sprite|?, activityTaskWord @Word|, publicityIcon $Sprite|, button1 @Word, Jump1 jump, button2 @Word, Jump2 jump, name2Id @Word, tab $Sprite
Actorbreach: actorId @Actor, cost @Item*?|
Actorshow: fashionID @Fashion, birthday @Word, character @Word, like @Word, hate @Word, taste @Word, cv @Word, characterBackground @Word, aoyiAudio @Sound, breakAudio @Sound, clickAudio @Sound|, interfaceClickAudio @Sound|
Actor: skillId1 @Skill, skillId2 @Skill|, skillRelease @Skillrelease|, plug @Bosspart|, moveRange %*%|, weaponId @Weapon*?*?, actorShowId @Actorshow, sdkEventId @Sdkevent
Bosspart: part %*%|, pos %*%
Challenge: condition(6) @Actor, condition(8) @Actor, condition(9) @Weapon, condition(10) @Prop|?, condition(11) @Prop|?, condition(12) @Terrain|?, condition(13) @Terrain|?, condition(14) @Skillbuff|?, condition(18) @Bosspart, condition(25) @Prop|?, condition(26) @Actor|?, condition(28) @Skilleff|?, condition(29) @Skilleff|?, condition(30) @Actor+|?
Checkin: signedAwards @Thing*?|, grandTotal @Thing*?|
Cost: exchangeCost @Item*?, honorCost @Item*?, exploreCost @Item*?, warehouseCost @Item*?
Dialog: soundIDs @Sound|, nextId @Dialog, nameId1 @Word, nameId2 @Word, nameId3 @Word, nameId4 @Word, model1 $Skeleton, model2 $Skeleton, model3 $Skeleton, model4 $Skeleton
Drawpreview: articleID @Thing|
Eff: effModel $Figure
Examinationreward: reward @Thing*?|
Examination: missonId @Mission|!
Explorefloor: challenge @Mission!, exploreRandomId1 @Explorerandom.group|, exploreRandomId2 @Explorerandom.group|, exploreRandomId3 @Explorerandom.group|, reward @Thing*?|, rewardShow $Template
Explorerandom: optionId @Row
Fashion: hero @Actor, exchange @Item*?|, description @Word, fashion $Sprite, bust $Sprite, sound @Sound, hitAudio @Sound, deathAudio @Sound, spineID @Eff, skillSpineID @Eff, callID @Eff, skillShow $Sprite, HeroBackground $Sprite, card $Sprite, figure $Sprite, friendShow $Sprite, theAuthor @Word
Guidenovice: group @Guidenovice, uiName $Screen, turnTo jump, nextId @Guidenovice, pictureName $Sprite, guideAudio @Sound, sdkEventId @Sdkevent
Guide: appearInterface $Screen, picture $Sprite|, textID @Word|
Headicon: icon1 $Sprite
Itembox: itemId @Thing*?|
Item: location(3) @Actor, itemPackageId @Drawpreview.group|, model $Sprite
Leveleffect: openWordId @Word, nextWordId @Word
Login: logoIcon $Sprite, background $Figure, exhibition @Eff|
Chapter: describeId2 @Word, groupingName @Word, unlockCondition 1*?/2*@Actor*?/3*@Actor*?|, precedentChapter @Chapter, front @Mission, chapterReward ?*@Itembox|, weaponIcon $Sprite, bust $Sprite
Mission: attributes 0/1/2/3/4/5|, chapter @Chapter, lastCombat @Mission, unlockCondition 1*?/2*@Actor*?/3*@Actor*?|, tollgateId @Tollgate|, partPreview @Thing|, preview @Thing|, weaponShow @Weapon, challengeIds @Challenge|, backGround $Template, weatherId @Eff|, openDialogId @Dialog, openShow $Template, endDialogId @Dialog, endshow $Template, SkillRandId @Skillrand|, ShowAvatar $Sprite, sdkEventId @Sdkevent
Skillrand: skilleffId @Skilleff*?|
Tollgate: neutralPosition @Actor*?*?|, sceneMonitor @Actor*?*?, monsterPosition @Actor*?*?|, terrianIDs @Terrain|, terrianProp @Prop*?*?*?|, backgroundMusic @Sound, bossBurstPointPicture ?|@Word|$Sprite, bossIds @Actor|
Equipment: suitId @Suit, decompose @Item*?|, strengthenCost @Itembox|, videoDisplay $Template
Forginglist: groupNameId @Word, subNameId @Word, equipmentId @Equipment, cost @Item*?|
Suit: skillEffId @Skilleff|, weaponId @Weapon, ornamentId @Equipment|, clothesId @Equipment|, badgeId @Equipment|, suitIcon $Sprite
Weapon: user @Actor, linkUser @Actor|, wayFinding @Skill, suitId @Suit, cost @Item*?|, skillCost @Itembox|, development $Sprite, line $Sprite, notUnlocked $Sprite, sound @Sound, videoDisplay $Template, tips @Word
Prop: skilleff @Skilleff|, effId @Eff, comeEffId @Eff
Rechargelimit: word1 @Word, word2 @Word
Recharge: describe2Id @Word, item @Thing*?|, sdkEventId @Sdkevent
Shopcommodity: itemId @Thing, item1Id @Thing*?, costId @Item, productDescription @Word, mallIcon $Sprite
Shop: currency @Item|, suitDescription @Word, context $Sprite, backgroundName @Word, promotionalVideo $Template, promotionalPic $Sprite
Skillattack: parameterK %|
Skillbuff: parameterA(2013) %*%|, parameterA %, hitEffects @Eff, sound @Sound, longEffId @Eff, buffIcon $Sprite
Skilleff: source #|#, target #|#|#, targetType #|#|#, triggerRound #|#|#, hpPer #*#*%|, frontRange %*%|, backRange %*%|, userGroup #|, targetGroup #|, userIds 1/@Actor|, targetIds @Actor|, partExist @Bosspart|, partLost @Bosspart|, skilleffPre @Skilleff|, skilleffNeg @Skilleff|, buffLevel #*@Skillbuff*#/2*@Skillbuff|, targetBuffLevel #*@Skillbuff*#/2*@Skillbuff|, skillShowId @Skillshow, parameterA(1015) %, parameterA(1016) @Skillattack, parameterB(1016) #, parameterA(1018) @Skillattack, parameterB(1018) #, parameterA(4000) @Actor|%, parameterA(4002) @Skilleff|, parameterA(4003) @Skill, parameterA(4004) @Skillattack, parameterB(4004) @Skillbuff*#|, parameterA(4005) %|%, parameterA(4008) #, parameterA(9000) @Actor|%, parameterB(9000) #|%|%|%|%, parameterA(9001) @Terrain|%, parameterA(9002) @Prop|%, parameterA(9004) @Eff+|%
Skillrelease: skillChain @Skill*#|
Skillshow: speedId @Eff, atkEffId @Eff, passiveEffid @Eff, eventGroup #*0/#*1*%/#*2/#*3*?/#*4*@Eff/#*5*@Eff/#*9*@Sound|, effEventGroup #*0/#*1*%/#*2/#*3*?/#*4*@Eff/#*5*@Eff/#*9*@Sound|, sound #*9*@Sound|, skillsound @Sound|, ActorSound @Sound
Skill: mainSkillEff @Skilleff, tendency @Aitendency, skillEff @Skilleff|
Sound: cn $SoundClip
Stigmatacombi: stigmataId @Stigmata, groupNameId @Word, skillId @Skill, combinationContent @Stigmata+|
Stigmata: groupNameId @Word, subNameId @Word, demand @Item*?|, breakDown @Item*?|, ico $Sprite
Task: show 1*?/2*@Task/3*@Mission, tollgateId @Tollgate|, target(1) @Mission*?, reward @Thing*?|, turnTo jump
Terrain: skillEff @Skilleff|, terrainEffId @Eff
Trainingcamp: taskID1 @Task|, correspondIcon $Sprite|, taskID2 @Task, propaganda $Sprite
)";

// The same for the values of system settings, from `first` to `last`.
constexpr struct {
    int first, last;
    const char* mark;
} settingMarks[] = {
    {settings::UsualPortrait, settings::UsualPortrait, "@Headicon"},
    {settings::EnergyItem, settings::EnergyItem, "@Item"},
    {settings::m_testSysConfigId, settings::m_testSysConfigId, "@Mission*@Sysconf|"},
    {settings::LastGuideOfTrials, settings::LastGuideOfTrials, "@Guidenovice"},
    {settings::FirstVoice, settings::LastVoice, "@Word|?"},
    {settings::MarksSwitch, settings::ReviewSwitch, "-1/0/?|?|@Word"},
    {settings::CellHeldSound, Tol::SYS_bgm_other, "@Sound"},
    {settings::LoadingTips, settings::LoadingTipsOfChapter7, "@Word|"},
    {settings::LoadingPictures, settings::LoadingPictures, "$Panorama|"},
    {settings::UpdatePictures, settings::UpdatePictures, "$Sprite*@Word|"},
    {settings::ExploreTicket, settings::SecondExploreTicket, "@Item*?"},
    {settings::Currencies, settings::Currencies, "@Item|"},
};

// The system settings that the game finds by their key.
constexpr const char* settingKeys[] = {"BannerCycle", "EnergyRecoverSeconds", "ReviewUnlockLevel"};

// The sprites that the game's code names itself; "to" numbers those of a set.
constexpr const char* codeSprites = R"(
actionTip
battle_destroyBg_{0} 1 to 3
battle_destroyPro_{0} 1 to 3
cd{0} 0 to 9
battleMap_{0} 6 to 7
battleMap_type_{0} 0 to 1
battleMap_type_weapon
btn_active_2
chapter_color_1
chapter_color_23
chapter_color_4
chapter_frame_{0} 1 to 4
chapter_leftdown_{0} 1 to 4
common_spr_bgoff
common_spr_bgon
common_spr_boxable
common_spr_boxclose
common_spr_boxopen
common_spr_weaponlvupbar
common_spr_weaponlvupempty
missionTips_{0} 0 to 3
task_0{0} 6 to 7
uibg_activitychapter
uibg_chapter2
uibg_normalchapter
battle_down_skill
battle_hp_my_skill
battle_icon_detail_skill
battle_myBg2_skill
battle_myBg_skill
battle_shield_bg_skill
battle_turnTo_skill
breakValueBg{0} 1 to 3
breakValue{0} 1 to 3
btn_ai_battle_skill
btn_active_{0} 2 to 4
checkIn_close__cn
checkIn_text__cn
common_spr_checkinmark
common_spr_medaldark
common_spr_medallight
common_spr_rangebot
common_spr_rangewhite
common_spr_x_red
common_star_{0} 0 to 2
btn_assist__cn
btn_explore__cn
btn_fight__cn
btn_pvp__cn
common_in_use
common_lv_limit
destroypart_{0} 0 to 3
explore_s{0} 0 to 4
dropBreak
dropNormal
item_period_{0} 1 to 3
item_piece_{0} 0 to 5
itemquality_{0} 0 to 5
flag_none
menu_9
task_0{0} 6 to 7
menu_btn_1
moveTips{0} 1 to 4
head_frame_enemy
head_frame_enemy1
hero_mark_{0} 0 to 1
heroinfo_spr_stigmalv{0} 0 to 5
mark_15_gray
mark_quality_{0} 0 to 5
moveb2_1
moveb{0} 1 to 4
movej2_1
movej{0} 0 to 4
num_1001_crit__cn
num_1001_{0} 0 to 9
num_1002_crit__cn
num_1002_{0} 0 to 9
num_1005_crit__cn
num_1005_{0} 0 to 9
num_1006__cn
num_1006_{0} 0 to 9
num_1008__cn
num_1008_{0} 0 to 9
num_1011__cn
num_1011_crit__cn
num_1011_{0} 0 to 9
exam_rank_{0} 1 to 7
ranking{0} 1 to 7
rank_spr_icon_{0} 1 to 3
rank_item_{0} 1 to 2
rank_item_self
race{0} 1 to 3
race_bg_{0} 1 to 3
ready_{0} 1 to 4
rbNum_{0} 0 to 9
rrNum_{0} 0 to 9
skillTip_{0} 0 to 3
skillTip_{0}_1 0 to 2
supportbase_{0} 11 to 14
supportbase_bg{0} 1 to 3
supportbase_q{0} 0 to 5
supportbase_suc__cn
ui_property_{0} 0 to 6
weaponcha_{0} 0 to 3
window_icon
)";

// What else the code of a battle names itself: a mark, then the names.
constexpr const char* codeNames = R"(
$Template AI AI_Unit_BT_Boss AI_Unit_BT_Normal BattleCenter BattleCutScene Boss_destroy BossSkillLabel HitNum
$Template TerrainItem currentDownTip spr_buff_icon t_eff1_movelight
$Template ItemShow_Normal ui_eff_weaponcock_obj
$Figure t_eff_opening ui_eff_intrusion ui_eff_waring
$Template eff1_foecircle eff1_heroaura1 ui_eff_disorderlyhead__cn ui_eff_disorderlylight ui_eff_intowaring__cn
$Template ui_eff_lose__cn ui_eff_masterylight__cn ui_eff_winer__cn
$SoundClip audio_ui_onclick_2 audio_ui_onclick_3
@Eff 33010021 33010028 33010030 33010065 33030073 33030074 33060001 33060002 33060031 33060033 33060052 33800004
)";

// Columns of numbers that the game goes through one by one, and the first number. It stops or fails at a missing row.
constexpr const char* countedColumns = R"(
Checkin days 1
Cost times 0
Examination group 1
Exp level 1
Explorefloor floor 1
Leveleffect level 1
Randomnum id 95000002
)";

// Columns that name what something costs. Any other column with items gives them to players, unless it only shows them.
constexpr const char* priceColumns =
    "Actorbreach.cost Cost.exchangeCost Cost.honorCost Cost.exploreCost Cost.warehouseCost Equipment.strengthenCost "
    "Fashion.exchange Forginglist.cost Shopcommodity.costId Stigmata.demand Weapon.cost Weapon.skillCost";
constexpr const char* showingColumns = "Shop.currency Sysconf.value";
// These don't count as sources of an item: what is sold for money, and what is left of a thing that was taken apart.
constexpr const char* noSourceColumns = "Equipment.decompose Recharge.item Stigmata.breakDown";

// Items that the server gives by itself, and those that the code takes. The last is the pass for the exploration, which
// a setting names.
constexpr int codeGifts[] = {items::FriendsGift, items::Energy};
constexpr int codePrices[] = {items::Energy, items::NamePlate, items::Hourglass, 43400001};
