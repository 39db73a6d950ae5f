// The columns of the tables of what players own and buy.
#include "game/config/TableList.h"
#include "game/config/rows/EquipRows.h"
#include "game/config/rows/ItemRows.h"
#include "game/config/rows/ShopRows.h"

TABLE(Item, seqencing, tabs, isOpen, parameter, location, itemPackageId, max, jump, model);
TABLE(Itembox, itemId);
TABLE(Itempackage, itemWeight);
TABLE(Cost, times, stigmatacost, exchangeCost, honorCost, exploreCost, rewardMail, warehouseCeilinge, warehouseCost);
TABLE(Exp, level, heroExp, heroGeneralExp, userExp, userGeneralExp, weaponExp, weaponGeneralExp);
TABLE(Globalreward, beginTime, endTime, accountStart, accountEnd, mailTempId, reward, versionOpen);
TABLE(Dailyaddition, day, metaphysicsBonus, luckyBonus, stigmataTimes, stigmataTimesLimit, stigmataBonus,
      stigmataReduce, stigmataCostIncrease, stigmataCostReduce);

TABLE(Shop, shopType, showType, bookmark, sysId, week, currency, seqencing, suitDescription, group, refreshCycle,
      drawPreviewGroup, itemIcon, context, backgroundName, promotionalVideo, promotionalPic);
TABLE(Shopcommodity, group, seqencing, seqencing1, weight, itemId, itemNum, item1Id, costId, costNum, upperLimit,
      limitNum, productDescription, mallIcon, versionOpen);
TABLE(Recharge, describe2Id, openDay, group, quantity, firstCharge, extraDiamonds, item, sort, frequency, rice, time,
      IosProductId, GoogleProductId, MailTempla, sdkEventId, versionOpen);
TABLE(Rechargelimit, age1, age2, singleRecharge, word1, monthlyRecharge, word2, channel);
TABLE(Draw, group, probability, limit, itemPackageId, desc);
TABLE(Drawpreview, group, probability, articleID);

TABLE(Equipment, demandLevel, order, suitId, attribute1, attribute2, attribute3, attribute4, decompose, strengthenCost,
      strengthenValue, videoDisplay);
TABLE(Weapon, code, seqencing, user, linkUser, skillId, skillId2, changeAni, attack, attack_g, wayFinding, suitId,
      unlockAttr, cost, MaxWeaponSkillLevel, skillCost, development, line, notUnlocked, sound, videoDisplay, tips,
      versionOpen);
TABLE(Stigmata, level, attribute, seqencing, precious, max, value, groupNameId, subNameId, demand, breakDown, ico,
      versionOpen);
TABLE(Stigmatacombi, stigmataId, seqencing, level, combinationNum, groupNameId, attribute, skillId, combinationContent,
      versionOpen);
TABLE(Suit, skillEffId, weaponId, ornamentId, clothesId, badgeId, suitIcon);
TABLE(Forginglist, order, groupNameId, subNameId, equipmentId, forgingResult, activityForgingResult, cost, versionOpen);
TABLE(Fashion, hero, open, exchange, description, resources, seqencing, fashion, background, bust, sound, hitAudio,
      deathAudio, spineID, skillSpineID, callID, HeroFigure, skillShow, HeroPosFlip, HeroPos, HeroBackground, card,
      figure, friendShow, theAuthor, versionOpen);
TABLE(Headicon, seqencing, icon1, versionOpen);
