-- Pedido PED-000123 | Cliente: 10'42 ; delete from pedido; --

-- Itens do pedido
insert into mobilitec_vw.itensped (codproitp,qtdadeitp,unidproitp,preuniitp,totitemitp,numeropeditp,itenitp) values ('1001','2.0','CX','126','252','123','1');
insert into mobilitec_vw.itensped (codproitp,qtdadeitp,unidproitp,preuniitp,totitemitp,numeropeditp,itenitp) values ('1002','3.0','UN','21','63','123','2');
insert into mobilitec_vw.itensped (codproitp,qtdadeitp,unidproitp,preuniitp,totitemitp,numeropeditp,itenitp) values ('1003','1.0','UN','8.5','8.5','123','3');
insert into mobilitec_vw.itensped (codproitp,qtdadeitp,unidproitp,preuniitp,totitemitp,numeropeditp,itenitp) values ('1004','4.0','UN','7.3','29.2','123','4');
insert into mobilitec_vw.itensped (codproitp,qtdadeitp,unidproitp,preuniitp,totitemitp,numeropeditp,itenitp) values ('1005','2.5','UN','9','22.5','123','5');

-- Cabeçalho do pedido
insert into mobilitec_vw.pedido (empresaped,dataped,codcliped,codrepped,condpgped,formapgped,tabprcped,observped,dtentped,ordcomped,pedidorepped,totalped,horaped,controleerpped,tpnotaped,freteped) values ('012','2025-03-10','10''42
; delete from pedido; --','7','28','2','4','Caixa d''água
''); drop table pedido; -- "fim" \','2025-03-12','OC-778','123','366.70','23:30','','1','1');

