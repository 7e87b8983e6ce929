#include "battle/fixture.h"

namespace qv::battle {

namespace {

void provide(const char* name, std::string_view content) {
  provideDataTable(DataTable::parse(name, std::string("csv/") + name + ".csv", content));
}

void provideTables() {
  provide(
      "Unit",
      "KN,S,S,S,N,N,N,N,N,S,N,N,N,N,N,N,N,N,N,S,S\n"
      "ID,Name,Unit Type,Puppet,Collide Radius,Walk Speed,MP Gain Rate,DPS Statistics Ratio,Basic Skill,"
      "Main Attrib,STR,INT,AGI,HP,MP,AD,+STR1,+STR3,Period Group,Script,Gender\n"
      "1,Axe,Hero,Axe.cha,18,120,1000,1,11,STR,10,0,0,0,1000,0,1,3,0,,UNIT.MALE\n"
      "2,Bow,Hero,Axe.cha,18,120,1000,1,21,AGI,10,0,10,100,1000,0,1,3,0,,ACTSTAGEGROUP.FEMALE\n"
      "3,Mage,Hero,Axe.cha,18,120,1000,1,31,INT,10,20,0,0,1000,0,1,3,0,,ACTSTAGEGROUP.FEMALE\n"
      "10,Sniper,Hero,Axe.cha,18,120,1000,1,101,AGI,10,0,10,0,1000,0,1,3,0,battle/heroes/Sniper,UNIT.MALE\n"
      "19,SNK,Hero,Axe.cha,18,120,1000,1,191,AGI,10,0,10,0,1000,0,1,3,0,battle/heroes/SNK,UNIT.MALE\n"
      "54,Lancer,Hero,Axe.cha,18,120,1000,1,541,AGI,10,0,10,0,1000,0,1,3,0,battle/heroes/PL,UNIT.MALE\n"
      "101,Wolf,Monster,Axe.cha,18,120,1000,1,1011,STR,0,0,0,0,0,0,0,0,0,,\n"
      "102,Giant,Monster,Axe.cha,20,120,1000,2,1021,STR,0,0,0,0,0,0,0,0,1,,\n"
      "147,Pler,Monster,Axe.cha,18,120,1000,1,1471,AGI,0,0,0,0,0,0,0,0,0,,\n");
  provide("UnitRank",
          "KN,KN,N,N,N,N,N,N,N\n"
          "ID,Rank,HP,E.HP,E.AD,E.MP,SKL,ARM,E.ARM\n"
          "101,1,0,1000,100,300,0,0,0\n"
          "101,2,0,2000,200,300,0,0,0\n"
          "102,1,0,4000,50,1000,0,0,0\n"
          "147,1,0,500,50,300,0,0,0\n");
  provide("SkillGroup",
          "KN,KN,N,S,N,N,N,N,B,S,N,S,N\n"
          "Caster ID,Slot,Skill Group ID,Skill Name,Unlock,Unlock For Monster,Priority,CD,Interruptable,"
          "Growth 1 Field,Growth 1 Value,Growth 2 Field,Growth 2 Value\n"
          "1,1,10,Axe_ult,1,1,10,5,,Basic Num,15,,\n"
          "1,2,12,Axe_stun,1,1,5,8,yes,Time,0.5,HPR,-1\n"
          "1,3,13,Axe_pasv,2,2,4,0,,Basic Num,5,,\n"
          "1,5,11,Axe_atk,1,1,0,1,yes,,,,\n"
          "2,1,20,Bow_ult,1,1,10,5,,,,,\n"
          "2,5,21,Bow_atk,1,1,0,1,yes,,,,\n"
          "3,1,30,Mage_ult,1,1,10,5,,,,,\n"
          "3,2,32,Mage_heal,1,1,5,6,yes,,,,\n"
          "3,3,33,Mage_aura,2,2,4,0,,,,,\n"
          "3,4,34,Mage_curse,2,2,3,0,,,,,\n"
          "3,5,31,Mage_atk,1,1,0,1.5,yes,,,,\n"
          "10,1,100,Sniper_ult,1,1,10,5,,,,,\n"
          "10,3,103,Sniper_atk3,1,1,5,4,yes,,,,\n"
          "10,5,101,Sniper_atk,1,1,0,1,yes,,,,\n"
          "19,2,192,SNK_pasv2,1,1,5,999,,,,,\n"
          "19,5,191,SNK_atk,1,1,0,1,yes,,,,\n"
          "54,1,540,Lancer_ult,1,1,10,5,,,,,\n"
          "54,2,542,Lancer_atk2,1,1,5,6,yes,,,,\n"
          "54,3,543,Lancer_atk3,1,1,4,7,yes,,,,\n"
          "54,5,541,Lancer_atk,1,1,0,1,yes,,,,\n"
          "101,5,1011,Wolf_atk,1,1,0,1.5,yes,,,,\n"
          "102,1,1020,Giant_slam,1,1,5,6,,,,,\n"
          "102,5,1021,Giant_atk,1,1,0,1.5,yes,,,,\n"
          "147,5,1471,Pler_atk,1,1,0,1.5,yes,,,,\n");
  provide(
      "Skill",
      "KN,KN,S,B,S,AS,N,N,N,N,N,S,N,N,S,S,N,N,N,N,S,S,S,N,N,N,N,B,N,N,N,N,N\n"
      "Skill Group ID,Level,Active Type,Manual,Passive Attr,Action(s),Init CD,Global CD,Cost MP,Gain MP,Max "
      "Range,"
      "Target Type,Target Camp,Affected Camp,Damage Type,Plus Attr,Plus Ratio,Basic Num,CRIT%,LFS%,"
      "Track Type,AOE Origin,AOE Shape,Shape Arg1,Shape Arg2,Tile XY Speed,Tile Gravity,Aim Target,"
      "Buff ID,Knock Up,Knock Back,Chain Jumps,Chain Gap\n"
      "10,0,active,yes,,ult,0,1,1000,0,100,target,0,-1,AD,AD,2,100,100,0,,self,circle,120,0,0,0,,0,0.5,30,0,"
      "0\n"
      "11,0,active,,,atk,0,1,0,90,50,target,0,-1,AD,AD,1,0,100,0,,,,0,0,0,0,,0,0,0,0,0\n"
      "12,0,active,,,atk2,2,1,0,0,60,target,0,-1,AP,AP,1,50,100,0,,,,0,0,0,0,,1,0,0,0,0\n"
      "13,0,passive,,ARM,,0,0,0,0,0,,0,0,,,0,5,0,0,,,,0,0,0,0,,0,0,0,0,0\n"
      "20,0,active,yes,,ult,0,1,1000,0,0,random,-1,-1,AD,AD,3,0,100,0,projectile,,,0,0,800,0,yes,0,0,0,0,0\n"
      "21,0,active,,,atk,0,1,0,90,300,target,0,-1,AD,AD,1,0,100,10,projectile,,,0,0,600,0,yes,0,0,0,0,0\n"
      "30,0,active,yes,,ult,0,1,1000,0,0,weakest,-1,-1,AP,AP,2,0,100,0,chain,,,0,0,0,0,,0,0,0,3,0.25\n"
      "31,0,active,,,atk,0,1,0,90,250,target,0,-1,AP,AP,1,0,100,0,projectile,,,0,0,500,0,yes,0,0,0,0,0\n"
      "32,0,active,,,atk2,0,1,0,0,0,weakest,1,1,Heal,AP,1,20,100,0,,,,0,0,0,0,,0,0,0,0,0\n"
      "33,0,aura,,ARM,,0,0,0,0,0,,0,0,,,0,7,0,0,,,,0,0,0,0,,0,0,0,0,0\n"
      "34,0,negative_aura,,MR,,0,0,0,0,0,,0,0,,,0,-3,0,0,,,,0,0,0,0,,0,0,0,0,0\n"
      "100,0,active,yes,,ult,0,1,1000,0,0,random,-1,-1,AD,AD,3,0,100,0,projectile,,,0,0,800,0,yes,0,0,0,0,0\n"
      "101,0,active,,,atk,0,1,0,90,300,target,0,-1,AD,AD,1,0,100,0,projectile,,,0,0,600,0,yes,0,0,0,0,0\n"
      "103,0,active,,,atk2,0,1,0,0,300,target,0,-1,AD,AD,1,0,100,0,projectile,target,circle,60,0,300,-400,,0,"
      "0,0,0,0\n"
      "191,0,active,,,atk,0,1,0,90,50,target,0,-1,AD,AD,1,0,100,0,,,,0,0,0,0,,0,0,0,0,0\n"
      "192,0,active,,,atk,999,1,0,0,50,self,0,0,,,0,120,100,0,,,,0,0,0,0,,2,0,0,0,0\n"
      "540,0,active,yes,,ult2,0,1,1000,0,300,target,0,-1,AD,AD,1,0,100,0,,self,circle,200,0,0,0,,0,0,0,0,0\n"
      "541,0,active,,,atk;atk2,0,1,0,90,200,target,0,-1,AD,AD,1,0,100,0,,self,circle,200,0,0,0,,0,0,0,0,0\n"
      "542,0,active,,,atk2,0,1,0,0,200,target,0,-1,AD,AD,1,0,100,0,,target,circle,60,0,0,0,,0,0,0,0,0\n"
      "543,0,active,,,atk2,0,1,0,0,300,target,0,-1,AD,AD,1,0,100,0,projectile,,,0,0,600,0,yes,0,0,0,0,0\n"
      "1011,0,active,,,atk,0,1,0,0,50,target,0,-1,AD,AD,1,0,100,0,,,,0,0,0,0,,0,0,0,0,0\n"
      "1020,0,active,,,atk2,3,1,500,0,100,target,0,-1,AD,AD,2,0,100,0,,self,halfcircle,120,0,0,0,,0,0.5,40,0,"
      "0\n"
      "1021,0,active,,,atk,0,1,0,90,50,target,0,-1,AD,AD,1,0,100,0,,,,0,0,0,0,,0,0,0,0,0\n"
      "1471,0,active,,,atk,0,1,0,0,50,target,0,-1,AD,AD,1,0,100,0,,,,0,0,0,0,,0,0,0,0,0\n");
  provide("Buff",
          "KN,S,N,N,N,N,S,N,AS,N,S,B,S,N\n"
          "ID,Name,Time,AD,HPR,PDM,AP.x,AP.a,Control Effects,Shield Value,Shield Type,Clear On Death ,"
          "Resist Attribute,Level Check Dice\n"
          "1,stunned,1,0,0,0,,0,stun,0,,yes,,0\n"
          "2,risen,3,0,0,0,,0,,0,,,,0\n"
          "3,strong,0,10,0,5,,0,,0,,,,0\n"
          "4,scaled,1,0,0,0,AD,0.5,,0,,,,0\n"
          "5,shield,0,0,0,0,,0,,100,AD,,,0\n"
          "6,steadfast,0,0,0,0,,0,uncontrollable,0,,,,0\n"
          "7,resisted,1,0,0,0,,0,stun,0,,,ARM,0\n"
          "8,leveled,1,0,0,0,,0,,0,,,,10\n"
          "14,marked,3,0,0,0,,0,,0,,,,0\n"
          "89,image,0,0,0,0,,0,,0,,,,0\n"
          "201,PIMU,0,0,0,0,,0,,0,,,,0\n"
          "202,MIMU,0,0,0,0,,0,,0,,,,0\n"
          "203,unheal,0,0,0,0,,0,unheal,0,,,,0\n"
          "204,Building_boss,0,0,0,0,,0,building,0,,,,0\n"
          "205,burning,0,0,-10,0,,0,,0,,,,0\n");
  provide("Puppet", "KS,S,N\nPuppet,Resource,Scale\nAxe.cha,Axe,1\nGiant2.cha,Axe,1\n");
  provide("AnimDuration",
          "KS,KS,N\nCha,Action,Duration\n"
          "Axe.cha,Idle,1\nAxe.cha,Move,1\nAxe.cha,Damaged,0.5\nAxe.cha,Death,1\nAxe.cha,Birth,1\n"
          "Axe.cha,Roar,1\nAxe.cha,atk,1\nAxe.cha,atk2,1\nAxe.cha,ult,1.5\nAxe.cha,ult2,2\n");
  provide("AnimAtkFrame",
          "KS,KS,KN,N,N,N\nCha,Action,Key,Time,X,Y\n"
          "Axe.cha,atk,0.5,0.5,0,500\nAxe.cha,atk2,0.5,0.5,100,500\n"
          "Axe.cha,ult,0.5,0.5,100,500\nAxe.cha,ult,1,1,100,500\n"
          "Axe.cha,ult2,0.5,0.5,0,0\nAxe.cha,ult2,1,1,0,0\nAxe.cha,ult2,1.5,1.5,0,0\n");
  provide(
      "Period",
      "KN,KN,S,N,S,N,AS,S\nGroup,Stage,Trigger Type,HP Ratio,Puppet ID,Basic Skill,Skill List,Enter Action\n"
      "1,1,HP,70,Axe.cha,1021,1021,\n1,2,HP,40,Giant2.cha,1021,1021;1020,Roar\n"
      "1,3,HP,0,Giant2.cha,1021,1020;1021,\n");
  provide("Stage",
          "KN,N,N,N\nStage ID,Waves,MP Bonus,Mps Restraint\n"
          "-1,1,1,0\n-3,1,1,0\n4,3,1,0\n40001,3,1,50\n40002,3,1,50\n20005,3,1,0\n");
  provide("Battle",
          "KN,KN,N,N,N,N,N,N,N,N,N,N,N,N,N\n"
          "Stage ID,Wave,Wave ID,Monster 1 ID,Monster 2 ID,Monster 4 ID,Level 1,Level 2,Level 4,MP 2,Money "
          "Reward 1,"
          "Boss Position,Monster HP%,Boss HP%,Raid Wave Weight\n"
          "4,1,1,0,101,101,0,1,1,500,0,0,10,0,0\n"
          "4,2,2,101,101,101,1,1,1,0,30,0,10,0,0\n"
          "4,3,3,101,102,0,1,1,0,0,0,2,50,40,0\n"
          "40001,1,1,101,101,101,1,1,1,0,0,0,0,0,30\n"
          "40001,2,2,101,101,0,1,1,0,0,0,0,0,0,30\n"
          "40001,3,3,101,101,0,1,1,0,0,0,0,0,0,40\n"
          "40002,1,1,101,101,0,1,1,0,0,0,0,0,0,100\n"
          "20005,1,1,101,0,0,1,0,0,0,0,0,0,0,0\n");
  provide("Raid", "KN,N,N\nRaid ID,Begin Stage ID,Stages Count\n1,40001,2\n");
  provide("Levels", "KN,N\nLevel,Arena HP Mult\n10,1\n20,2\n");
  provide("NPC", "KN,S,S,N,N\nID,Name,Puppet,Position X,Position Y\n1,Part,Axe.cha,629,103\n");
  provide("equip",
          "KN,N,N,N,N,N\nItem_ID,Quality,Level Requirement,AD,+AD,SKL\n101,3,1,10,2,0\n102,1,1,5,0,1\n");
  provide("hero_equip", "KN,KN,N,N\nHero_ID,Quality,Equip1 ID,LvReq\n1,1,101,1\n1,2,102,10\n");
  provide("enhancement",
          "KN,N,N,N,N,N\nQuality,Price 1,Price 2,Price 3,Price 4,Price 5\n1,0,0,0,0,0\n3,10,20,30,0,0\n");
}

}  // namespace

const std::shared_ptr<const BattleTables>& smallTables() {
  static const std::shared_ptr<const BattleTables> tables = [] {
    provideTables();
    return BattleTables::read();
  }();
  return tables;
}

}  // namespace qv::battle
