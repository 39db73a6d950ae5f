// The configuration tables. A row knows which one it came from; they are loaded in this order.
#pragma once
#include "engine/base/Enumeration.h"

ENUMERATION(DataEnum, int, Activitydetails, Activitymain, Actorbreach, Actorshow, Actor, Aitendency, Bosspart,
            Broadcast, Challenge, Checkin, Cost, Dailyaddition, Defeattips, Dialog, Drawpreview, Draw, Eff,
            Examinationreward, Examination, Explorefloor, Explorerandom, Exp, Fashion, Friendschallenge, Giftcode,
            Globalreward, Guidenovice, Guide, Headicon, Itembox, Itempackage, Item, Leveleffect, Login, Mailtemplate,
            Chapter, Mission, Skillrand, Tollgate, Notification, Equipment, Forginglist, Suit, Weapon, Prop, Randomnum,
            Rechargelimit, Recharge, Resources, Result, Sdkevent, Shopcommodity, Shop, Simulationplayer, Skillattack,
            Skillbuff, Skilleff, Skillrelease, Skillshow, Skill, Sound, Stigmatacombi, Stigmata, Sysconf, Task, Terrain,
            Trainingcamp, Sensitivechar, Username, Word);
