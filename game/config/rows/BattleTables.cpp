// The columns of the tables that battles read.
#include "game/config/TableList.h"
#include "game/config/rows/ActorRows.h"
#include "game/config/rows/MissionRows.h"
#include "game/config/rows/SkillRows.h"

TABLE(Actor, location, race, initial, group, effectLevel, threat, initiative, skillId1, skillId2, skillRelease, Isplug,
      plug, actionTimes, weaponId, actorShowId, initialPower, repel, collision, takeEffect, atk, hp, def, magicDef,
      hpPct, atkPct, defPct, magicDefPct, critchance, critcoefficient, critdef, cd, shield, hurtmin, hurtplus, hurtdef,
      phurtplus, phurtdef, mhurtplus, mhurtdef, humanplus, biochemistryplus, machineplus, humandef, biochemistrydef,
      machinedef, helpplus, bearhelpplus, skillplus, normalskillplus, zxcplus1, normalskilldef, zxcdef1, moveRange,
      passiveRange, passiveIcon, avatarId, describe2Id, versionOpen, sdkEventId);
TABLE(Actorbreach, name, actorId, breachLevel, showLevel, maxLevel, hp, atk, def, magicDef, hurtplus, hurtdef,
      talentPoint, stigmataNum, cost);
TABLE(Actorshow, roleBefore, stateIds, resources, fashionID, bone, hurtAni, changeAni, startAni, idle1Ani, idle2Ani,
      readyAni, loseAni, loseidleAni, blockAni, weakAni, deadAni, runAni, downAni, winAni, winIdleAni, dressupAni,
      formRange, partDestroy1, partDestroy2, partDestroy3, partDestroy12, partDestroy23, partDestroy13, modelSize,
      battleModelSize, setModelSize, position, age, gender, birthday, character, like, hate, taste, cv,
      characterBackground, aoyiAudio, breakAudio, clickAudio, interfaceClickAudio);
TABLE(Leveleffect, level, maxSpirit, upgradeSpirit, openWordId, nextWordId);
TABLE(Bosspart, part, partSort, preCondition, pos, breakpart, breakVaule, effBone, breakSkin, breakProcessAni,
      breakEffId, breakSign, itemPackageId);
TABLE(Simulationplayer, headIconId, level, matchingLevel, actorId1, equipmentId1, stigmataId1, actorId2, equipmentId2,
      stigmataId2, actorId3, equipmentId3, stigmataId3, actorId4, equipmentId4, stigmataId4);

TABLE(Skill, skillId, showEff, level, CD, mainSkillEff, tendency, pathfinding, skillEff);
TABLE(Skilleff, actionType, effectLevel, source, trigger, target, targetType, triggerRound, hpPer, probability,
      triggerSkillType, dodge, didden, effTime, userIds, targetIds, userGroup, targetGroup, partExist, partLost,
      criticalLevel, dodgeLevel, skilleffPre, skilleffNeg, buffLevel, targetBuffLevel, isTarget, failureTips,
      parameterA, parameterB, priority, breakType, attribute, speciality1, skillShowId, displayStatus, frontRange,
      backRange, power);
TABLE(Skillattack, parameterA, parameterB, parameterC, parameterD, parameterE, parameterF, parameterG, parameterH,
      parameterI, parameterJ, parameterL, parameterN, parameterM, parameterO, parameterK);
TABLE(Skillbuff, changeIsClear, stackedSystem, parameterA, parameterB, parameterC, parameterD, parameterE, parameterF,
      parameterG, parameterH, priority, buffMarker, hitEffects, sound, longEffId, buffIcon, time);
TABLE(Skillshow, specialEff, speedId, speedRetain, passiveSkin, desSkin, fireAni, enterAni, fireEffId, hitEffects,
      eventEffects, triggerEffects, atkEffId, passiveEffid, passiveDestroy, eventGroup, effEventGroup, sound,
      totalFrame, ghost, skillsound, ActorSound);
TABLE(Skillrelease, releaseWeight, skillChain);
TABLE(Skillrand, effectTarget, skilleffId, show, name);
TABLE(Eff, name, resourcesId, effModel, effAni, leftEffAni, loopAni, loop, rotate, positionUp, positionDown,
      positionLeft, positionRight, position, leftPosition, order, time, display, directionType, boneName, scale,
      orderType);
TABLE(Aitendency, describe, range, target, property, value);

TABLE(Chapter, describeId2, sorting, chapterType, grouping, groupingName, restrictedType, unlockCondition,
      precedentChapter, front, restrictedTime, includeMisson, chapterReward, openDate, openHours, countdown, weaponIcon,
      bust, team, versionOpen);
TABLE(Mission, battlefieldTIM, chapter, lastCombat, unlockCondition, monsterLevel, attributes, tollgateId, consume,
      itemPackageId, sweepItemPackageId, captainPackageId, userExp, heroExp, weaponExp, gold, partPreview, preview,
      weaponShow, first, challengeIds, whetherItRaids, eventPoint, chaos, subtitleId, backGround, weatherId, allowTeam,
      openDialogId, openShow, endDialogId, endshow, settlementType, search, playerAttrPro, monsterAttrPro, SkillRandId,
      ShowAvatar, sdkEventId);
TABLE(Tollgate, terrianType, playerPosition, friendlyPosition, neutralPosition, sceneMonitor, monsterPosition,
      terrianIDs, terrianProp, randProp, victoryCondition, fail, round, roundResults, sceneSkilleff, backgroundMusic,
      itemPackageId, bossBurstPointPicture, bossIds);
TABLE(Terrain, parent, terrainAI, skillEff, stay, isStop, shoot, trigger, change, loginEffId, terrainEffId, artEffect);
TABLE(Prop, triggerCamp, friendlyParty, enemy, parent, liveRound, actionType, skilleff, refreshMax, actionEffId, isStop,
      effId, comeEffId);
TABLE(Challenge, display, condition);
TABLE(Defeattips, priority, level);
TABLE(Randomnum, randomNum);
TABLE(Result, stage, sign, result, endTime);
