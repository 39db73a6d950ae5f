// The columns of the tables of activities, modes, stories, texts and settings.
#include "game/config/TableList.h"
#include "game/config/rows/ActivityRows.h"
#include "game/config/rows/ModeRows.h"
#include "game/config/rows/StoryRows.h"
#include "game/config/rows/TextRows.h"

TABLE(Activitymain, showType, isShowTime, bookmark, order, sysconfID, endType, endParameters, preOpenDate, preCloseDate,
      openDate, closeDate, bannerJump, activityJump, activityicon, presentation, activityTaskWord, publicityIcon,
      button1, function1, Jump1, button2, function2, Jump2, name2Id, tab, versionOpen);
TABLE(Activitydetails, parentId, activityData, condition1, condition2, reward, position, display, mainTemplateId,
      turnTo, seqencing);
TABLE(Task, seqencing, displayPanel, show, unlock, lockCondition, weight, tollgateId, loginDetection, taskType, target,
      totalProgress, reward, retain, turnTo, automatic, dialog1Id, dialog2Id, versionOpen);
TABLE(Checkin, days, signedAwards, grandTotal);
TABLE(Trainingcamp, stage, taskID1, correspondIcon, taskID2, propaganda);

TABLE(Examination, group, groupNum, promotionPro, downgradePro, missonId);
TABLE(Examinationreward, group, rewardRange, reward);
TABLE(Explorefloor, floor, challenge, power, ActivityMainId, exploreRandomId1, exploreRandomId2, exploreRandomId3,
      reward, rewardShow);
TABLE(Explorerandom, group, maxTime, power, necessaryActor, actorID, optionId, versionOpen);
TABLE(Friendschallenge, range, position, missionId1, missionId2, missionId3, missionId4, missionId5);

TABLE(Dialog, position, soundIDs, nextId, flash, shake, nameId1, model1, offset1, idle1, act1, scale1, nameId2, model2,
      offset2, idle2, act2, scale2, nameId3, model3, offset3, idle3, act3, scale3, nameId4, model4, offset4, idle4,
      act4, scale4);
TABLE(Guidenovice, group, isOpen, succ, bootType, uiName, clickName, turnTo, priority, nextId, trigger, content,
      triggerPoint, position, aperture, scale, pictureName, guideAudio, waitType, sdkEventId);
TABLE(Guide, appearInterface, picture, textID);
TABLE(Sound, cn, volume);
TABLE(Login, offset1, offset2, offset3, logo, logoIcon, background, exhibition, versionOpen);
TABLE(Sdkevent, AdjustGoogleIOS, AdjustOneStore, key);

TABLE(Word, cn, name);
TABLE(Sysconf, key, value, desc, versionOpen);
TABLE(Mailtemplate, cn);
TABLE(Notification, week, time, state, versionOpen);
TABLE(Broadcast, articleID, template_);
TABLE(Username, F, M, L);
TABLE(Sensitivechar, sensitiveChar);
TABLE(Giftcode, distinguish, repeat, group, channel, itemId);
TABLE(Resources, chinese, traditionalChinese, english, spanish, german, french, arabic, italian, portuguese, russian,
      japanese, korean);
